#pragma once
// Chance for all that no save holds: how confetti falls, and the first numbers of other generators. A driven run seeds
// it before anything else, and so repeats itself. Main loop only.

#include <cstdint>

namespace Engine::Random {

void seed(uint64_t value);
uint32_t next();
// Uniform between 0 and 1, both included.
float value();

}  // namespace Engine::Random
