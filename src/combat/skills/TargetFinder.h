#pragma once
// Says whether a skill has something to fire at.

#include "data/MovementContracts.h"
#include "data/Systems.h"

namespace Systems {

class TargetFinder {
 public:
  explicit TargetFinder(World& world);

  // Nothing: the skill has to wait. The empty entity: it fires without a target.
  std::optional<Entity> Find(Entity skill) const;

  // Whom the crowd knows as the unit's closest enemy; the empty entity when there is none, or the unit is in no crowd.
  Entity ClosestEnemyOf(Entity unit) const;

 private:
  bool HasShotLeft(Entity skill) const;
  Entity FindNearest(Entity owner, Entity skill, float reach) const;

  IFilterProvider& _units;
  EntityMultiMap<CreatedBy>& _shots;  // in play or packed
};

}  // namespace Systems
