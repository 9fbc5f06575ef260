#pragma once
// Who pushes whom aside. All shoves that a unit gets within a step are gathered on one entity, the knock, so that those
// from opposite sides cancel each other. Who shoves has an entity of its own, the knocker, that says how hard. Knocks
// become movement in KnockSystems.h.

#include "data/CoreComponents.h"
#include "data/Damage.h"
#include "data/Markers.h"
#include "data/Movement.h"
#include "ecs/EntityContainers.h"

namespace Systems {

using namespace Data;
using namespace Data::Components;
using Norvec::EntityMultiMap;
using Norvec::World;

class Shoves {
 public:
  explicit Shoves(World& world);

  // From a unit that runs into another one.
  void Add(Entity unit, Entity source) const;
  // From a circle on the ground. One that is meant for the ground passes below those who fly, and the other way round.
  void Add(Entity unit, Entity source, glm::vec2 centre, float radius, uint32_t targetType) const;

 private:
  Entity KnockOf(Entity unit) const;

  World& _world;
  const EntityMultiMap<Owner>& _knockers;
  const EntityMultiMap<Target>& _knocks;
};

}  // namespace Systems
