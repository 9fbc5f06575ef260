#pragma once
// Where things are on the ground, where they are heading and how. A ground point (x, y) at height h is shown at
// (x, h, y * ZStretch).

#include "data/TargetType.h"

namespace Data {

// The place in the world where a ground point at a height is shown.
inline glm::vec3 toWorld(glm::vec2 ground, float height = 0) { return {ground.x, height, ground.y * Const::ZStretch}; }
// The ground point that a viewer sees at that place.
inline glm::vec2 toGround(glm::vec3 world) { return {world.x, (world.z + world.y) * Const::UnZStretch}; }

// clang-format off
namespace Components {
namespace Movement {

struct Position {
  ECS(2048, 4096) SAVED(Map, 2) glm::vec2 value{}; float height{}; glm::vec3 oldPosition{};  // as last shown

  static Position Of(glm::vec2 place, float height = 0) { return {place, height, toWorld(place, height)}; }
  void AfterReading() { oldPosition = toWorld(value, height); }
  glm::vec2 Key() const { return value; }
  bool operator==(const Position& other) const { return value == other.value; }
};
struct Velocity  { ECS(1024, 4096) MODIFIABLE Num2 value; Num vertical; };
struct RVOAgent  { ECS(1024, 4096) MODIFIABLE Num speed, radius, currentRange = std::numeric_limits<float>::infinity(); };
struct SimID     { ECS(1024, 4096) SAVED(Never) int32_t value{}; };  // its agent in the crowd
struct Acceleration { ECS(256, 4096) Num value, maxSpeed; };
struct VerticalAcceleration { ECS(32, 4096) Num gravity; };
struct Bounce {
  ECS(32, 4096) NumInt count, bounceLimit; Num bounceFactor, velocityThreshold; NumBool destroyAfterLastBounce;
  bool LastBounce() const { return bounceLimit >= 0 && count >= bounceLimit; }  // a limit below 0: endless
};
struct Direction    { ECS(256, 4096) glm::vec2 value{}; };
struct LineOfSight  { ECS(1024, 4096) Num2 value; };
struct MovementTarget {  // a unit or a point
  ECS(1024, 4096) NumBool isTargetingUnit; EntityLink unit; Num2 position;
  static MovementTarget Unit(Entity unit, glm::vec2 position = {}) { return {true, unit, position}; }
  static MovementTarget Point(glm::vec2 position) { return {false, {}, position}; }
  auto Key() const {
    const struct { bool isUnit; EntityLink unit; Num2 position; } key{isTargetingUnit, isTargetingUnit ? unit : EntityLink(), isTargetingUnit ? Num2() : position};
    return key;
  }
  bool operator==(const MovementTarget& other) const { return Engine::equal(*this, other); }
};
struct Trajectory      { ECS(32, 4096) TrajectoryType type{}; int32_t angleCount{}; bool clockwise{}; float radius{}; };

}  // namespace Movement
using namespace Movement;
}  // namespace Components
// clang-format on

}  // namespace Data
