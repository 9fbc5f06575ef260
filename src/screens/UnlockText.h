#pragma once
// What a player must do to get something that is still locked, as a sentence. Empty for achievements without one.

#include "database/Tables.h"

namespace Screens {

std::string unlockText(const Database::Achievement& condition);

}  // namespace Screens
