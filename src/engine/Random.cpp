#include "engine/Random.h"

#include <random>

namespace Engine::Random {

// Each thread has its own: what happens beside the loop doesn't shift the numbers of a seeded run.
static std::mt19937& source() {
  static thread_local std::mt19937 generator{std::random_device{}()};
  return generator;
}

void seed(uint64_t value) {
  std::seed_seq words{static_cast<uint32_t>(value), static_cast<uint32_t>(value >> 32)};
  source().seed(words);
}

uint32_t next() { return static_cast<uint32_t>(source()()); }

float value() { return static_cast<float>(next() / static_cast<double>(UINT32_MAX)); }

}  // namespace Engine::Random
