#pragma once
// The few formulas that the crowd's parts share.

#include <algorithm>
#include <cmath>
#include <limits>

#include <glm/geometric.hpp>
#include <glm/vec2.hpp>

namespace RVO {

inline constexpr float RVO_EPSILON = 1e-5f;

inline float det(glm::vec2 a, glm::vec2 b) { return a.x * b.y - a.y * b.x; }
inline float absSq(glm::vec2 v) { return glm::dot(v, v); }
// Positive when c lies to the left of the line from a to b.
inline float leftOf(glm::vec2 a, glm::vec2 b, glm::vec2 c) { return det(a - c, b - a); }
// A vector too short to have a direction gets `fallback`.
inline glm::vec2 unit(glm::vec2 v, glm::vec2 fallback = {}) {
  const float lengthSq = absSq(v);
  return lengthSq > std::numeric_limits<float>::min() ? v / std::sqrt(lengthSq) : fallback;
}
inline glm::vec2 turnLeft(glm::vec2 v) { return {-v.y, v.x}; }
inline glm::vec2 turnRight(glm::vec2 v) { return {v.y, -v.x}; }

inline float distSqPointLineSegment(glm::vec2 a, glm::vec2 b, glm::vec2 c) {
  const glm::vec2 side = b - a;
  const float lengthSq = absSq(side);
  const float part = lengthSq > 0 ? std::clamp(glm::dot(c - a, side) / lengthSq, 0.f, 1.f) : 0.f;
  return absSq(a + side * part - c);
}

}  // namespace RVO
