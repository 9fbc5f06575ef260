#pragma once
// Movement's share of a run's step, in stretches named after what happens in them.

#include "ecs/SystemList.h"

namespace movement {

using Norvec::SystemList;

void placeViews(SystemList& step);  // each frame, between the last two steps
void rememberPlaces(SystemList& step);
void aimEnemies(SystemList& step);
void move(SystemList& step);  // the player, the crowd and all that flies
void turn(SystemList& step);  // everybody faces where they go; the crowd plans its next way

}  // namespace movement
