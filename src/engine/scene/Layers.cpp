#include "engine/scene/Layers.h"

#include "engine/scene/Content.h"
#include "engine/scene/ContentJson.h"
#include "engine/scene/ContentValue.h"

namespace Engine {
namespace {

const std::array<std::string, 32>& names() {
  static const auto all = [] {
    std::array<std::string, 32> read;
    const AssetFile file{"Layers", Content::root() / "Layers.json"};
    const Json json = readJson(file);
    const PlainSource source(file.GetName());
    const ContentValue written(&json, source);
    for (size_t i = 0; i < written.Count(); ++i)
      read[static_cast<size_t>(written[i].AsInteger(0, 31))] = written.KeyAt(i);
    return read;
  }();
  return all;
}

}  // namespace

int Layers::number(std::string_view name) {
  const auto found = std::find(names().begin(), names().end(), name);
  if (name.empty() || found == names().end()) throw KeyNotFoundError(fmt::format("there is no layer \"{}\"", name));
  return static_cast<int>(found - names().begin());
}

uint32_t Layers::mask(std::string_view name) { return 1u << number(name); }

void readContent(const ContentValue& value, LayerMask& to) {
  to.value = 0;
  for (size_t i = 0; i < value.Count(); ++i) {
    try {
      to.value |= Layers::mask(value[i].AsText());
    } catch (const KeyNotFoundError& error) {
      value[i].Fail(error.what());
    }
  }
}

}  // namespace Engine
