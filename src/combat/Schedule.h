#pragma once
// Combat's share of a run's step, in stretches named after what happens in them.

#include "ecs/SystemList.h"

namespace combat {

using Norvec::SystemList;

void react(SystemList& systems);  // what answers messages alone

void passTime(SystemList& step);    // skills cool, things age
void launch(SystemList& step);      // what the last step's skills have made
void prepare(SystemList& step);     // warnings before heavy blows
void checkRange(SystemList& step);  // who is too far away to attack
void fireSkills(SystemList& step);  // payloads are made
void spreadWaves(SystemList& step);
void closePayloads(SystemList& step);  // passive skills leave them alone from here on
void hit(SystemList& step);            // shots and rays meet units
void unpack(SystemList& step);         // payloads act on whom they reached
void spreadAreas(SystemList& step);
void deliverDamage(SystemList& step);  // into the accumulators of those hit
void knockBack(SystemList& step);
void hurt(SystemList& step);  // past armour into health
void die(SystemList& step);
void forgetTheDying(SystemList& step);  // nobody aims at them any longer
void aim(SystemList& step);

}  // namespace combat
