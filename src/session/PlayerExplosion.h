#pragma once
// An explosion of the player's creature hurts and knocks back whoever is near. Meanwhile the creature is busy and
// protected, its hands are off pickups, and its other attacks wait. It goes back to the fight once its view has
// gathered it again.

#include "data/Drops.h"

namespace Systems {

using Norvec::Entity;

void startExplosion(Entity player, const Data::Components::Explosive& explosive);
void endExplosion(Entity player);

// The one that it dies of: nothing gathers again, and its other attacks are lost.
void startLastExplosion(Entity player);

}  // namespace Systems
