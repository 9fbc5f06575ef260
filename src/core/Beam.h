#pragma once
// A straight band of some width between two points of the ground. Its ends are cut along y, or along x when it runs
// straight up or down.

#include <optional>

#include <glm/vec2.hpp>

namespace Core {

// Where on B the line through A crosses it: 0 at its start, 1 at its end, below 0 before it. Nothing beyond the end of
// B or between parallels.
std::optional<float> LineLineIntersection(glm::vec2 a1, glm::vec2 a2, glm::vec2 b1, glm::vec2 b2);

class Beam {
 public:
  // The end is drawn in to the given distance from the start, but not closer than 1.
  Beam(glm::vec2 start, glm::vec2 end, float width, float clampLength);

  glm::vec2 Start() const { return _start; }
  glm::vec2 End() const { return _end; }
  float Length() const { return _length; }  // as asked for, before it was drawn in
  float Angle() const { return _angle; }    // degrees, counter-clockwise from x

  void ChangeDirection(glm::vec2 end);
  // Along itself, towards the end.
  void Shift(float amount);
  // Moves one end outwards, or inwards and even past the other one.
  void Extend(float length, bool toTheEnd);

  // At right angles to the beam, as long as it is, towards the point.
  glm::vec2 GetNormal(glm::vec2 outsidePoint) const;
  bool Contains(glm::vec2 point) const;
  // For something that stands at a height, where it is seen on the ground.
  bool Contains(glm::vec2 position, float height) const;

 private:
  glm::vec2 _start, _end;
  float _width;
  glm::vec2 _direction;  // of length 1
  float _length = 0;
  float _angle = 0;
};

}  // namespace Core
