#pragma once
// A ring that grows from a unit and hands damage, and a knock if wanted, to each of its enemies that it reaches, once.

#include <functional>
#include <optional>

#include "data/Damage.h"

namespace Systems {

using namespace Data;
using namespace Data::Components;

struct ExplosionSetup {
  float damageAmount = 0;
  float radius = 130;  // that the ring reaches, in ground units
  std::optional<Knockback> knockback;
  DamageType damageType = DamageType::Physical;
  bool delayedExpansion = true;  // the ring waits for the unit's animation to get that far; else it grows at once
  // Those of the unit when they are not given: its enemies, and where it stands.
  std::optional<TargetType> targetType;
  std::optional<glm::vec2> position;
};

// `creator` is credited with the damage; where it has a CameraShake, the ring shakes the camera. `hold` gets a
// container whose payloads are released when the unit's interaction has ended. Nothing happens without targets or a
// place.
void InitializeExplosion(Entity unit, Entity creator, const ExplosionSetup& setup,
                         const std::function<void(Entity container)>& hold = {});

}  // namespace Systems
