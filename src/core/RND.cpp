/*
 * Draws numbers from a table of 55 slots that each draw changes in place, and builds ranges,
 * vectors and streak-limited rolls on top. The count and order of draws are part of the behaviour:
 * one draw more or less shifts every later number of the same state. Directions use a second,
 * separate state and leave the table alone. PseudoRandom keeps only its counter and flag, and
 * draws from the run's generator, or from the shared instance while no run is set.
 */
#include "core/RND.h"

#include <algorithm>
#include <bit>
#include <climits>
#include <cmath>

#include "core/RunRandom.h"
#include "engine/Random.h"

namespace Core {

std::array<int32_t, 56> RND::Random::Table(int32_t seed) {
  std::array<int32_t, 56> table{};
  // The absolute value of INT_MIN doesn't fit an int, so INT_MAX stands in. Seeds 5 and -5 give
  // the same table.
  int32_t value = 161803398 - (seed == INT_MIN ? INT_MAX : std::abs(seed));
  table[55] = value;
  int32_t next = 1;
  for (size_t i = 1; i < 55; ++i) {
    // 21 and 55 share no factor, so the steps 21, 42, 8 and so on reach each slot from 1 to 54
    // once; slot 55 is already filled.
    const size_t slot = 21 * i % 55;
    table[slot] = next;
    next = value - next;
    if (next < 0) next += INT_MAX;
    value = table[slot];
  }
  for (int round = 0; round < 4; ++round) {
    for (size_t i = 1; i < 56; ++i) {
      table[i] = difference(table[i], table[1 + (i + 30) % 55]);
      if (table[i] < 0) table[i] += INT_MAX;
    }
  }
  return table;
}

std::array<int32_t, 56> RND::Random::FreshTable() {
  return Table(static_cast<int32_t>(Engine::Random::next() % INT_MAX));
}

// Slot 55 goes back to 1, and slot 0 is never given. The unsigned cast brings even a negative slot
// into 1 to 55.
static int32_t slotAfter(int32_t slot) { return static_cast<int32_t>(static_cast<uint32_t>(slot) % 55 + 1); }

// Slots and numbers stay in range, whatever a save held.
int32_t RND::Random::Next() {
  inext = slotAfter(inext);
  inextp = slotAfter(inextp);
  int32_t& drawn = SeedArray[static_cast<size_t>(inext)];
  // The lower limit makes the addition of INT_MAX below end at 0 or more. The result stays in its
  // slot and feeds later draws.
  drawn = std::max(difference(drawn, SeedArray[static_cast<size_t>(inextp)]), -INT_MAX);
  // Without this step INT_MAX itself could come out, and NextDouble would reach 1.
  if (drawn == INT_MAX) --drawn;
  if (drawn < 0) drawn += INT_MAX;
  return drawn;
}

double RND::Random::NextDouble() { return Next() * (1.0 / INT_MAX); }

int32_t RND::Random::Next(int32_t maxValue) { return static_cast<int32_t>(NextDouble() * maxValue); }

int32_t RND::Random::Next(int32_t minValue, int32_t maxValue) {
  // In 64 bits, as the distance from INT_MIN to INT_MAX overflows an int. Ranges up to INT_MAX
  // cost one draw, wider ones two.
  const int64_t range = int64_t{maxValue} - minValue;
  if (range <= INT_MAX)
    return static_cast<int32_t>(static_cast<int64_t>(NextDouble() * static_cast<double>(range)) + minValue);
  // Two draws make one that is fine enough.
  int32_t wide = Next();
  if (Next() % 2 == 0) wide = -wide;
  // Shifts wide from ±(INT_MAX - 1) to 0 and up, then divides by one more than the largest sum, so
  // the share stays below 1.
  const double share = (wide + (INT_MAX - 1.0)) / (2 * (INT_MAX - 1.0) + 1);
  return static_cast<int32_t>(static_cast<int64_t>(share * static_cast<double>(range)) + minValue);
}

void RND::Random::NextBytes(std::span<uint8_t> buffer) {
  for (uint8_t& byte : buffer) byte = static_cast<uint8_t>(Next());
}

RND& RND::Instance() {
  static RND instance;
  return instance;
}

// Borrowed, not owned: the RND has to live until another one or null is set.
static RND* randomOfRun = nullptr;
void setRunRandom(RND* ofRun) { randomOfRun = ofRun; }
RND& runRandom() { return randomOfRun ? *randomOfRun : RND::Instance(); }

// A nonzero state never turns into zero, as each of the three steps can be undone.
uint32_t RND::Advance(uint32_t state) {
  state ^= state << 13;
  state ^= state >> 17;
  return state ^ state << 5;
}

glm::vec2 RND::Next(glm::vec2 min, glm::vec2 max) {
  const float x = Next(min.x, max.x);
  return {x, Next(min.y, max.y)};
}

glm::vec3 RND::Next(glm::vec3 min, glm::vec3 max) {
  const float x = Next(min.x, max.x);
  const float y = Next(min.y, max.y);
  return {x, y, Next(min.z, max.z)};
}

glm::vec2 RND::NextDirection() {
  const uint32_t drawn = std::exchange(mathRandom, Advance(mathRandom));
  // The upper 23 bits become the fraction of a float from 1 to below 2. A drawn 0x80000000 gives
  // 1.5, so the share is 0.5 and the direction points to the left.
  const float share = std::bit_cast<float>(drawn >> 9 | std::bit_cast<uint32_t>(1.f)) - 1;
  const double angle = share * 3.1415927f * 2;
  return {static_cast<float>(std::cos(angle)), static_cast<float>(std::sin(angle))};
}

// By chance in percent: the factor for which rolls that succeed with factor × attempts succeed that often on average.
// clang-format off
static constexpr float FACTORS[101] = {
  0, 0.00015625f, 0.0006189155f, 0.001387667f, 0.002449217f, 0.003795867f, 0.005442472f, 0.007357448f, 0.009546057f, 0.01202096f,
  0.01475455f, 0.01771935f, 0.02098909f, 0.02448139f, 0.02821738f, 0.03222053f, 0.03642372f, 0.04089951f, 0.04559449f, 0.05052743f,
  0.05569109f, 0.06104067f, 0.06662415f, 0.07253735f, 0.07850648f, 0.08470041f, 0.09115183f, 0.09778723f, 0.1046436f, 0.1117258f,
  0.1189265f, 0.1263924f, 0.1340512f, 0.1417649f, 0.1498957f, 0.1580298f, 0.1662151f, 0.174872f, 0.1836549f, 0.1925213f,
  0.2015371f, 0.2109422f, 0.2203897f, 0.2298506f, 0.2396148f, 0.249296f, 0.2598465f, 0.2704896f, 0.2810365f, 0.2915437f,
  0.3020497f, 0.312762f, 0.3232858f, 0.3341331f, 0.3474164f, 0.3603767f, 0.3732431f, 0.3859332f, 0.3982482f, 0.4106072f,
  0.4225308f, 0.4346235f, 0.4463226f, 0.4580435f, 0.4696378f, 0.4810312f, 0.4923697f, 0.5074459f, 0.5294555f, 0.5507779f,
  0.5714665f, 0.5914889f, 0.6109393f, 0.6303092f, 0.6484661f, 0.6665617f, 0.6840643f, 0.7012472f, 0.7179608f, 0.7341942f,
  0.7498705f, 0.7654901f, 0.780487f, 0.7951929f, 0.809511f, 0.8234633f, 0.8372555f, 0.8504779f, 0.8636245f, 0.8765227f,
  0.8889148f, 0.9010799f, 0.913062f, 0.9248104f, 0.9361433f, 0.9473884f, 0.9584236f, 0.9690976f, 0.9796594f, 0.9899091f,
  1
};
// clang-format on

bool PseudoRandom::Roll(float factor) {
  // The failed attempts raise the chance: for 50 percent the factor is about 0.302, so the
  // attempts stand at 0.30, 0.60 and 0.91, and the fourth is sure to succeed.
  n.Add(1);
  const bool success = runRandom().Value() < factor * static_cast<float>(n.Get());
  if (success) n.Set(0);
  return success;
}

bool PseudoRandom::Get(float chance) {
  // The limits keep the index within the table, and fmax turns a NaN into 0.
  const float factor = FACTORS[static_cast<size_t>(std::nearbyint(std::fmin(std::fmax(chance, 0.f), 100.f)))];
  if (!ready) {
    ready.Set(true);
    // Rare successes need a longer warm-up: 5 percent takes 1 / 0.0038, about 263 rolls, 50
    // percent the least of 100, 1 percent the most of 2500. These rolls draw from the run's
    // generator too.
    const int rounds = factor > 0 ? static_cast<int>(std::nearbyint(std::clamp(1 / factor, 100.f, 2500.f))) : 100;
    for (int i = 0; i < rounds; ++i) Roll(factor);
  }
  return Roll(factor);
}

}  // namespace Core
