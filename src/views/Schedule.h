#pragma once
// The views' share of a run's step, in stretches named after what happens in them.

#include "ecs/SystemList.h"

namespace views {

using Norvec::SystemList;

void showFirstFrame(Norvec::World& world);  // of a run, before its first step

void cull(SystemList& step);     // each frame, before things are placed
void draw(SystemList& step);     // each frame, once they are placed
void animate(SystemList& step);  // clips take a step
void mark(SystemList& step);     // whom the player should know of
void shakeOnPain(SystemList& step);
void blinkWhenHit(SystemList& step);

}  // namespace views
