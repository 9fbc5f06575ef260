#pragma once
// An explosion of the player's creature keeps it busy and protected, and its hands off pickups. This is how it goes
// back to the fight once its view has gathered it again.

#include "data/Relationships.h"

namespace Systems {

using Norvec::Entity;

void endExplosion(Entity player);

}  // namespace Systems
