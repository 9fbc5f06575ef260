#pragma once
// Whoever flashes because of a blow gives way to it: away from the player's creature, and back. The dead are thrown a
// little further, and stay there.

#include "data/Markers.h"
#include "data/Systems.h"
#include "views/marks/Gradients.h"

namespace Systems {

// Each frame, before the flashes end.
class RecoilSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Gradient, IUnit, Position>, Without<PlayerComponent, Disposing>>;
  explicit RecoilSystem(World& world);

 protected:
  void Update(float dt, Entity unit) override;

 private:
  const TimeComponent& _time;
  EntitySet& _players;
};

}  // namespace Systems
