#pragma once
// Ends the time for which a component holds: what runs before these in a step still sees it, what runs after doesn't.

#include "data/CoreComponents.h"
#include "ecs/RecordManager.h"
#include "ecs/System.h"

namespace Systems {

using Norvec::World;

// Removes T from the entities of its query; by itself, from all that have it enabled.
template <class T, class TQuery = Norvec::Filters<Norvec::With<T>>>
struct RemoveComponentSystem final : Norvec::AEntitySetSystem {
  using Query = TQuery;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Data::Entity entity) override { entity.Remove<T>(); }
};

template <class T>
struct DisableComponentSystem final : Norvec::AEntitySetSystem {
  using Query = Norvec::Filters<Norvec::With<T>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Data::Entity entity) override { entity.Disable<T>(); }
};

}  // namespace Systems
