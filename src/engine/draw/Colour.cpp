#include "engine/draw/Colour.h"

#include <charconv>

namespace Engine {

std::optional<glm::vec4> parseColour(std::string_view text) {
  static constexpr std::pair<std::string_view, uint32_t> names[] = {
      {"black", 0x000000ff}, {"white", 0xffffffff}, {"grey", 0x808080ff},   {"red", 0xff0000ff},
      {"green", 0x008000ff}, {"blue", 0x0000ffff},  {"yellow", 0xffeb04ff}, {"orange", 0xff8000ff},
  };
  uint32_t rgba = 0;
  if (const auto named = std::ranges::find(names, text, &std::pair<std::string_view, uint32_t>::first);
      named != std::end(names)) {
    rgba = named->second;
  } else {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), rgba, 16);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if (text.size() == 7) rgba = rgba << 8 | 0xff;
  }
  return glm::vec4(rgba >> 24, rgba >> 16 & 0xff, rgba >> 8 & 0xff, rgba & 0xff) / 255.f;
}

}  // namespace Engine
