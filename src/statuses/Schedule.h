#pragma once
// The statuses' share of a run's step, in stretches named after what happens in them.

#include "ecs/SystemList.h"

namespace statuses {

using Norvec::SystemList;

void flashShields(SystemList& step);  // where they are being hit
void tick(SystemList& step);          // burning, freezing and the like take their turn

}  // namespace statuses
