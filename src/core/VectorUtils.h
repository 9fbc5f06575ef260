#pragma once
// Directions, and vectors in texts.

#include <cmath>
#include <limits>
#include <optional>
#include <string_view>

#include <glm/geometric.hpp>
#include <glm/vec2.hpp>

namespace Core {

// Of length 1; zero for a vector that is too short to have a direction.
inline glm::vec2 directionOf(glm::vec2 v) {
  return glm::dot(v, v) > std::numeric_limits<float>::min() ? glm::normalize(v) : glm::vec2(0);
}

// Turned counter-clockwise, by radians.
inline glm::vec2 turned(glm::vec2 v, float angle) {
  const float sine = std::sin(angle), cosine = std::cos(angle);
  return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

// The first vector written as "(x; y)" anywhere in the text. The decimals may follow a point or a comma.
std::optional<glm::vec2> TryToFloat2(std::string_view text);

}  // namespace Core
