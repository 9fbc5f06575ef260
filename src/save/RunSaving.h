#pragma once
// Saving and loading of the run that is played. Only one goes on at a time; another one asked for meanwhile is dropped.
// Whatever fails is told on the input world, and the run goes on.

#include "ecs/World.h"
#include "engine/loop/Task.h"

namespace Save {

// At once it is safe on the disk; else the game goes on while the file is made.
enum class SavePace { AtOnce, Later };
// Returns why it can't be saved, as far as that is known by now; an empty text: it can.
std::string saveRun(Norvec::World& input, const std::string& fileName, SavePace pace = SavePace::AtOnce);
Engine::Task<void> loadRun(std::string fileName);

}  // namespace Save
