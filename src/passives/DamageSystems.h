#pragma once
// Passive skills that make more of a hit: it pushes, hurts more, or spreads to those around.

#include "passives/OutputSystem.h"

namespace Systems {

struct KnockbackSystem final : AOutputSystem<Knockback, Damage> {
  using AOutputSystem::AOutputSystem;
  void Change(Entity damage, Entity passive) override;
};

struct OutcomeDamageSystem final : AOutputSystem<OutcomeDamage, Damage> {
  using AOutputSystem::AOutputSystem;
  void Change(Entity damage, Entity passive) override;
};

// Works after the others, since it hands on all that the container holds by then.
class SplashSystem final : public AOutputSystem<Splash, Damage> {
 public:
  explicit SplashSystem(World& world)
      : AOutputSystem(world), _payloads(world.GetEntities().Without<Disposing>().SharedMultiMap<Payload>()) {}

 private:
  void Change(Entity damage, Entity passive) override;

  EntityMultiMap<Payload>& _payloads;
  ClonePayloads _spread;  // kept for the room of its list
};

}  // namespace Systems
