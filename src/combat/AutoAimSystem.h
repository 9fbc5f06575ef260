#pragma once
// While the game aims by itself, the player looks at the closest enemy, or rather to where it will be in a step.

#include "data/MovementContracts.h"
#include "data/Systems.h"

namespace Systems {

class AutoAimSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<PlayerComponent, LineOfSight, RVOAgent, SimID, Position>, Without<Disposing>>;
  explicit AutoAimSystem(World& world);

 private:
  void Update(float dt, Entity player) override;

  IFilterProvider& _units;
  Subscription _switched;
};

}  // namespace Systems
