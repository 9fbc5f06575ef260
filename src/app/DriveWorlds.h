#pragma once
// What a driven run sees of the worlds, and does to them:
//
//   0  menu                       # begins as players do, with logos and main menu, not in the first level
//   1  screen Settings            # opens it on top of what is there
//   1  level 2                    # begins a run there, with the creature that was played last
//   3  world walk.json            # the game world with all its entities; another slot: world menu.json input
//   4  expect entities With=Position,Health count>=4
//   4  expect entities With=PlayerComponent Without=Dying Position.value.x>100 count==1
//   4  expect entities With=Pressed count==0 slot=input
//   4  expect world TimeComponent.time>=3
//   5  explode                    # the player's creature, as an explosive pickup makes it
//
// Components count when they are enabled. They are named by their last part, or by more where that is not enough.

#include "ecs/Entity.h"
#include "engine/device/Drive.h"

namespace App {

// Shows an entity's components to whoever steps through the program: `call App::print(unit)`.
void print(Norvec::Entity entity);

void addWorldCommands(Engine::Drive& drive);

}  // namespace App
