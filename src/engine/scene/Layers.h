#pragma once
// Layers sort scene objects for queries and cameras. Their names and numbers (0 to 31) stand in content/Layers.json.

#include <cstdint>
#include <string_view>

namespace Engine::Layers {

// Unknown names are an error.
int number(std::string_view name);
uint32_t mask(std::string_view name);

}  // namespace Engine::Layers

namespace Engine {

class ContentValue;

// Several layers, as a field that content sets by a list of their names.
struct LayerMask {
  uint32_t value = 0;
};
void readContent(const ContentValue& value, LayerMask& to);

}  // namespace Engine
