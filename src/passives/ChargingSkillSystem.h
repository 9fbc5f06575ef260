#pragma once
// A charging unit hurts and pushes aside the enemies that it runs through.

#include "combat/knocks/Blocks.h"
#include "combat/knocks/Shoves.h"
#include "data/Passives.h"
#include "engine/shape/Collider.h"

namespace Systems {

class ChargingSkillSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<DamageType, Position, Owner, Charging, Source>, Without<Disposing>>;
  explicit ChargingSkillSystem(World& world);

 private:
  void Update(float dt, Entity rush) override;

  const uint32_t _units;  // the layers of their colliders
  const Shoves _shoves;
  const Blocks<ChargingSkillSystem> _blocks;
  std::array<Engine::ColliderHit, 512> _hits;
};

}  // namespace Systems
