#pragma once
// Keys for whoever works on the game: save, load, begin again, more money, the next level, and winning at once.

#include "ecs/World.h"

namespace DeveloperConsole {

// Whether the program was started with -developer or from a script.
bool isForDevelopers();

// Lets the keys act as long as the subscription is kept, if this is for developers. Else their map is taken out of the
// controls.
Norvec::Subscription watchDeveloperKeys(Norvec::World& input);

}  // namespace DeveloperConsole
