#pragma once
// One body in the crowd.

#include <cstdint>

#include <glm/vec2.hpp>

namespace RVO {

// The words of agents and obstacles say whom they concern: the low half holds teams, above it stand the ways to move.
inline constexpr uint32_t TARGET_TYPE_TEAM_MASK = 0xFFFF;
inline constexpr uint32_t TARGET_TYPE_TEAM_PLAYER = 1;
inline constexpr uint32_t TARGET_TYPE_OBSTACLE_MASK = 0x30000;
inline constexpr uint32_t TARGET_TYPE_GROUND = 0x10000;

struct Agent {
  glm::vec2 position{};
  glm::vec2 velocity{};
  glm::vec2 prefVelocity{};  // where it would go if it were alone
  glm::vec2 newVelocity{};   // what the step has chosen
  int id = 0;                // from 1; 0 stands for nobody everywhere
  uint32_t targetType = 0;
  float radius = 0;
  float maxSpeed = 0;
  float neighborDist = 0;     // how far it looks for neighbours and obstacles, from rim to rim
  int maxNeighbors = 0;       // of each kind that it heeds
  float timeHorizon = 0;      // seconds it looks ahead for others
  float timeHorizonObst = 0;  // seconds it looks ahead for obstacles
  int closestEnemy = 0;       // the nearest agent with a team that is not its own
  bool removed = false;       // on its way out: queries pass it over
  bool controlled = false;    // somebody else drives it

  uint32_t TeamTargetType() const { return targetType & TARGET_TYPE_TEAM_MASK; }
  uint32_t MoveTargetType() const { return targetType & TARGET_TYPE_OBSTACLE_MASK; }
};

}  // namespace RVO
