#include "engine/scene/ContentJson.h"

#include <unordered_set>

namespace Engine {

Json readJson(const AssetFile& file) {
  const std::string text = file.GetBytes();
  std::vector<std::unordered_set<std::string>> keys;
  const auto watchKeys = [&](int, Json::parse_event_t event, Json& value) {
    if (event == Json::parse_event_t::object_start) keys.emplace_back();
    if (event == Json::parse_event_t::object_end) keys.pop_back();
    if (event == Json::parse_event_t::key && !keys.back().insert(value.get<std::string>()).second)
      file.Fail(fmt::format("the key \"{}\" is written twice in one object", value.get<std::string>()));
    return true;
  };
  try {
    return Json::parse(text, watchKeys);
  } catch (const Json::parse_error& error) {
    const auto line =
        std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(std::min(error.byte, text.size())), '\n');
    file.Fail(fmt::format("line {}: this is no JSON", line + 1));
  }
}

}  // namespace Engine
