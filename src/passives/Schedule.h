#pragma once
// The passive skills' share of a run's step, in stretches named after what happens in them.

#include "ecs/SystemList.h"

namespace passives {

using Norvec::SystemList;

void react(SystemList& step);          // no part of the step: these only listen to changes and messages
void changeOutputs(SystemList& step);  // of skills that have just fired
void spreadDamage(SystemList& step);   // to whom the output does not reach by itself
void onHits(SystemList& step);
void onKnocks(SystemList& step);
void ricochet(SystemList& step);
void protectTheDying(SystemList& step);
void hurtAround(SystemList& step);  // auras

}  // namespace passives
