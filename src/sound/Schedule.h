#pragma once
// Sound's share of a run's step.

#include "ecs/SystemList.h"

namespace sound {

void playClips(Norvec::SystemList& step);

}  // namespace sound
