#pragma once

#include "data/Interactions.h"
#include "statuses/StatusManager.h"

namespace Systems {

// A shield flashes on the side where it is hit. Works right before damage is delivered.
class ShieldFlashSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Damage, Target>, Without<Payload, WaitingInteraction, Evaded, Disposing>>;
  explicit ShieldFlashSystem(World& world);

 protected:
  void Update(float, Entity hit) override;

 private:
  EntityMultiMap<Owner>& _shields;
  const RowId _effect;
};

}  // namespace Systems
