#pragma once
// Whom units fight.

#include "data/MovementContracts.h"

namespace Systems {

using Norvec::Entity;

// Whom the crowd knows as the unit's closest enemy; the empty entity when there is none, or the unit is in no crowd.
Entity closestEnemyOf(const Data::IFilterProvider& units, Entity unit);
// When the crowd knows of nobody, the nearest of the candidates. The crowd takes it over until it finds one by itself.
Entity findClosestEnemy(const Data::IFilterProvider& units, Entity unit, const Data::ILocator& candidates,
                        float rangeSq = std::numeric_limits<float>::infinity());

// Of its body; 0 for whoever has none.
float radiusOf(Entity unit);
// Whether there is more than `range` between the rims of the two bodies.
bool isBeyond(float range, Entity unit, Entity other);

}  // namespace Systems
