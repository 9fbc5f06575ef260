#pragma once
// Colours as texts write them: "#rrggbb", "#rrggbbaa" and the names of the common ones.

#include <optional>
#include <string_view>

#include <glm/vec4.hpp>

namespace Engine {

std::optional<glm::vec4> parseColour(std::string_view text);

}  // namespace Engine
