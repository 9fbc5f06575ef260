#pragma once
// What a player must do to get something that is still locked, as a sentence. Empty for achievements without one.

#include "database/Tables.h"

namespace Screens {

std::string unlockText(const Database::Achievement& condition);

// The next reward that can bring a skill to whoever has that many reward points; none: no more reward does.
Database::Reward* nextRewardWith(const Database::Skill& skill, int points);

}  // namespace Screens
