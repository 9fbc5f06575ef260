#pragma once
// A ring that grows from a unit and hands damage, and a knock if wanted, to each of its enemies that it reaches, once.
// It waits for the unit's animation to get that far.

#include <functional>
#include <optional>

#include "data/Damage.h"

namespace Systems {

using namespace Data;
using namespace Data::Components;

constexpr float EXPLOSION_TIME = 0.3f;  // seconds until the ring has reached all of them

struct ExplosionSetup {
  float damageAmount = 0;
  float radius = 0;  // that the ring reaches, in ground units
  std::optional<Knockback> knockback;
};

// `creator` is credited with the damage; where it has a CameraShake, the ring shakes the camera. `hold` gets a
// container whose payloads are released when the unit's interaction has ended. Nothing happens to a unit without a side
// or a place.
void InitializeExplosion(Entity unit, Entity creator, const ExplosionSetup& setup,
                         const std::function<void(Entity container)>& hold = {});

}  // namespace Systems
