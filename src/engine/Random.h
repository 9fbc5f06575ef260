#pragma once
// The process's one source of chance that nobody saves: it seeds other generators and serves what need not be repeated.
// A driven run seeds it first of all, and so repeats itself. Main loop only.

#include <cstdint>

namespace Engine::Random {

void seed(uint64_t value);
uint32_t next();
// Uniform between 0 and 1, both included.
float value();

}  // namespace Engine::Random
