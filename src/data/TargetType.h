#pragma once
// Which side something belongs to or acts on, and how it moves, as bits.

#include "data/Relationships.h"

namespace Data::Components {
namespace Fight {

struct TargetType {
  ECS(2048, 4096)
  NumUint value;

  static constexpr uint32_t NONE = 0;
  static constexpr uint32_t PLAYER = 1;
  static constexpr uint32_t ENEMY = 2;
  static constexpr uint32_t ANY_TEAM = 3;
  static constexpr uint32_t GROUND = 0x10000;
  static constexpr uint32_t FLYING = 0x20000;
  static constexpr uint32_t ANY_OBSTACLE = 0x30000;
  static constexpr uint32_t ANY = ANY_TEAM | ANY_OBSTACLE;

  uint32_t TeamValue() const { return value & ANY_TEAM; }
  uint32_t ObstacleValue() const { return value & ANY_OBSTACLE; }
  TargetType Opposite() const { return {value ^ ANY}; }
  // The other side; without the bits of movement, or with them as they are.
  TargetType OppositeTeam(bool onlyTeamPart) const {
    if (onlyTeamPart) return {~value & ANY_TEAM};
    return {(value & ANY) ^ ANY_TEAM};
  }
  // Every team (or kind of movement) of this one is among the targets.
  bool MatchTeam(uint32_t targets) const { return (TeamValue() & targets) == TeamValue(); }
  bool MatchTeam(const TargetType& targets) const { return MatchTeam(targets.value.Get()); }
  bool MatchObstacle(uint32_t targets) const { return (ObstacleValue() & targets) == ObstacleValue(); }
  bool MatchObstacle(const TargetType& targets) const { return MatchObstacle(targets.value.Get()); }

  // Each bit that has a meaning, lowest first.
  std::vector<uint32_t> SplitRaw() const {
    std::vector<uint32_t> bits;
    for (const uint32_t bit : {PLAYER, ENEMY, GROUND, FLYING})
      if (value & bit) bits.push_back(bit);
    return bits;
  }
};

}  // namespace Fight
using namespace Fight;
}  // namespace Data::Components
