#pragma once
// The game's own commands for the developers' console. "help" lists them, "help cheats" tells how one is used.

#include "console/GameCommand.h"

namespace DeveloperConsole {

void addCommands(Engine::Console& console);

std::unique_ptr<GameCommand> makeCheats();
std::unique_ptr<GameCommand> makeQuib();
std::unique_ptr<GameCommand> makeSkills();
std::unique_ptr<GameCommand> makeDrops();
std::unique_ptr<GameCommand> makeUnits();
std::unique_ptr<GameCommand> makeRuleSets();

// What developers' keys do too. All but the last do nothing where the run lacks what they change.
void addPoints(World& game, int amount);  // of the shop
bool addLevels(World& game, int count);   // false when so many are beyond all numbers
void endRun(World& game, bool isWon);

}  // namespace DeveloperConsole
