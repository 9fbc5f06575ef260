#pragma once
// Ends the time for which a component holds: what runs before these in a step still sees it, what runs after doesn't.

#include "data/Systems.h"

namespace Systems {

// Removes T from the entities of its query; by itself, from all that have it enabled.
template <class T, class TQuery = Filters<With<T>>>
struct RemoveComponentSystem final : AEntitySetSystem {
  using Query = TQuery;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity entity) override { entity.Remove<T>(); }
};

template <class T>
struct DisableComponentSystem final : AEntitySetSystem {
  using Query = Filters<With<T>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity entity) override { entity.Disable<T>(); }
};

}  // namespace Systems
