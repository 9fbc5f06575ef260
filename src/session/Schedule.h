#pragma once
// The run's rules' share of a run's step, in stretches named after what happens in them.

#include "ecs/SystemList.h"

namespace session {

using Norvec::SystemList;

void markFighting(SystemList& step);  // for the tutorial
void spawn(SystemList& step);
void collectDrops(SystemList& step);
void reward(SystemList& step);   // what the dead leave and are worth
void judge(SystemList& step);    // is the run lost or won?
void dispose(SystemList& step);  // the only way out of the world
void closeStep(SystemList& step);

}  // namespace session
