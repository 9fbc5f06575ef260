#pragma once
// The systems of a run's world, in the order in which they work. The order is the heart of the game's rules: within a
// fixed step, systems hand their work to later ones through components and messages. What comes too late for a system
// waits for the next step.

#include "ecs/System.h"

namespace App::GameSchedule {

using Systems = std::vector<std::unique_ptr<Norvec::ISystem>>;

Systems reactive(Norvec::World& world);    // only react to changes and messages
Systems everyFrame(Norvec::World& world);  // how things look between two steps
Systems everyStep(Norvec::World& world);   // the simulation

}  // namespace App::GameSchedule
