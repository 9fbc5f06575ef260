#pragma once
// What a run has brought, and how the player gets it: points for everybody beaten, and the skills that they reach.

#include "data/Persistence.h"
#include "database/Tables.h"
#include "ecs/World.h"

namespace Save {

// Totals include the run.
struct RunResult {
  std::string level;
  bool isWon = false, isEndless = false;  // an endless run is won when it was the best one so far
  int score = 0, points = 0, coins = 0, allCoins = 0, seconds = 0;
};

// In points, not yet rounded.
float worthOf(const Database::Unit& beaten, const Database::Level& level);

// To be called once for a run that has ended. Whenever the program is killed, either the run can be gone on with, or
// the player has all that it has brought.
RunResult book(Norvec::World& run, bool isWon);

}  // namespace Save
