#pragma once
// Keys for whoever works on the game: save, load, begin again, more money, the next level, and winning at once. They need
// the start option -developer, all but saving and loading, for which the game has no menu yet.

#include "ecs/World.h"

namespace DeveloperConsole {

// Lets the keys act as long as the subscription is kept.
Norvec::Subscription watchDeveloperKeys(Norvec::World& input);

}  // namespace DeveloperConsole
