#include "engine/scene/ContentJson.h"

#include <unordered_set>

namespace Engine {

Json readJson(const AssetFile& file) {
  try {
    return parseJson(file.GetBytes());
  } catch (const ContentError& error) {
    file.Fail(error.what());
  }
}

Json parseJson(const std::string& text) {
  constexpr int deepest = 100;  // whoever reads the values goes down into them
  std::vector<std::unordered_set<std::string>> keys;
  std::string key;
  const auto watchKeys = [&](int depth, Json::parse_event_t event, Json& value) {
    if (depth > deepest) throw ContentError("too many things stand inside of each other");
    if (event == Json::parse_event_t::object_start) keys.emplace_back();
    if (event == Json::parse_event_t::object_end) keys.pop_back();
    if (event == Json::parse_event_t::key) {
      key = value.get<std::string>();
      if (!keys.back().insert(key).second)
        throw ContentError(fmt::format("the key \"{}\" is written twice in one object", key));
    }
    return true;
  };
  try {
    return Json::parse(text, watchKeys);
  } catch (const Json::parse_error& error) {
    const auto line =
        std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(std::min(error.byte, text.size())), '\n');
    throw ContentError(fmt::format("line {}: this is no JSON", line + 1));
  } catch (const Json::out_of_range&) {
    throw ContentError(fmt::format("{}: the number is too large", key));
  }
}

}  // namespace Engine
