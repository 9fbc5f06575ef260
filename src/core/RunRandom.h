#pragma once
// The randomness of the run that is played, for rolls that decide something in it but know no world.

#include "core/RND.h"

namespace Core {

// Null when the run ends. Until there is one, such rolls draw from RND::Instance().
void setRunRandom(RND* ofRun);
RND& runRandom();

}  // namespace Core
