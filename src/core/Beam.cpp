/*
 * Keeps a beam as two ends, a unit direction and a length, and tests points against it.
 * ChangeDirection derives direction, length and angle from the start and a new end, while Shift
 * and Extend move the ends along the direction.
 */
#include "core/Beam.h"

#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/Errors.h"

namespace Core {

std::optional<float> LineLineIntersection(glm::vec2 a1, glm::vec2 a2, glm::vec2 b1, glm::vec2 b2) {
  const glm::vec2 a = a2 - a1, b = b2 - b1, between = a1 - b1;
  const float denominator = a.y * b.x - a.x * b.y;
  if (denominator == 0) return std::nullopt;
  // For A from (0, 0) to (4, 0) and B from (1, 2) to (1, -2) this is 8 / 16 = 0.5, halfway along
  // B.
  const float share = (a.y * between.x - a.x * between.y) / denominator;
  return share <= 1 ? std::optional(share) : std::nullopt;
}

Beam::Beam(glm::vec2 start, glm::vec2 end, float width, float clampLength) : _start(start), _width(width) {
  if (start == end) throw Engine::ArgumentError("Same start and end points.");
  ChangeDirection(end);
  // Only the end is drawn in: a beam 10 long and clamped to 4 ends 4 from its start, while _length
  // stays 10.
  if (clampLength < _length) _end = start + _direction * std::max(clampLength, 1.f);
}

void Beam::ChangeDirection(glm::vec2 end) {
  if (end == _start) throw Engine::ArgumentError("Can't set equal start and end points");
  _end = end;
  _length = glm::distance(_start, end);
  _direction = (end - _start) / _length;
  _angle = glm::degrees(std::atan2(_direction.y, _direction.x));
}

void Beam::Shift(float amount) {
  _start += _direction * amount;
  _end += _direction * amount;
}

void Beam::Extend(float length, bool toTheEnd) {
  _length += length;
  if (_length == 0) {
    (toTheEnd ? _end : _start) = toTheEnd ? _start : _end;
  } else if (toTheEnd) {
    _end += _direction * length;
  } else {
    _start -= _direction * length;
  }
  if (_length >= 0) return;
  // The moved end has passed the other one. A length of 4 extended by -6 gives -2, which becomes 2
  // with the direction turned round.
  _length = -_length;
  _direction = -_direction;
}

glm::vec2 Beam::GetNormal(glm::vec2 outsidePoint) const {
  const glm::vec2 along = _end - _start, to = outsidePoint - _start;
  return to.x * along.y - along.x * to.y < 0 ? glm::vec2(-along.y, along.x) : glm::vec2(along.y, -along.x);
}

bool Beam::Contains(glm::vec2 point) const {
  const bool isUpright = _direction.x == 0;
  const int main = isUpright ? 1 : 0, side = 1 - main;  // the axis that the beam runs along, and the other one
  const auto [low, high] = std::minmax(_start[main], _end[main]);
  if (point[main] < low || point[main] > high) return false;
  const float slope = isUpright ? 0 : _direction.y / _direction.x;
  const float middle = _start[side] + (point[main] - _start[main]) * slope;
  // Turns the width across the beam into its extent along the side axis: at 45 degrees a width of
  // 2 reaches 2 / 0.7071 / 2 = 1.414 to either side.
  return std::abs(point[side] - middle) <= _width / std::abs(_direction[main]) / 2;
}

bool Beam::Contains(glm::vec2 position, float height) const {
  const glm::vec2 seen = position + glm::vec2(0, height);
  const glm::vec2 reach(glm::length(GetNormal(position)) * _width / 2);
  const auto share = LineLineIntersection(_start, _end, seen + reach, seen - reach);
  return share && Contains(seen + reach - 2.f * reach * *share);
}

}  // namespace Core
