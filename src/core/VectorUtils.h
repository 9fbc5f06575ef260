#pragma once
// Vectors in texts.

#include <optional>
#include <string_view>

#include <glm/vec2.hpp>

namespace Core {

// The first vector written as "(x; y)" anywhere in the text. The decimals may follow a point or a comma.
std::optional<glm::vec2> TryToFloat2(std::string_view text);

}  // namespace Core
