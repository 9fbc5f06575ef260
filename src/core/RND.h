#pragma once
// The randomness of a run. All its state is plain data, so a restored run goes on with the numbers it would have drawn.
// `RND rnd;` is a fresh one; the game world holds the one that is saved.

#include <array>
#include <cstdint>
#include <span>
#include <utility>

#include "core/UnmanagedParameter.h"

namespace Core {

struct RND {
  ECS(1)
  // A subtractive generator: each number is the difference of those drawn 55 and 34 steps before.
  struct Random {
    SAVED(List)
    int32_t inext = 0;                                 // slot written last, 1 to 55 once it has drawn
    int32_t inextp = 21;                               // its partner, always 21 slots ahead
    std::array<int32_t, 56> SeedArray = FreshTable();  // slot 0 is unused

    static Random Seeded(int32_t seed) { return {0, 21, Table(seed)}; }

    int32_t Next();                                    // below 2147483647
    int32_t Next(int32_t maxValue);                    // below the limit
    int32_t Next(int32_t minValue, int32_t maxValue);  // from the first to below the second
    double NextDouble();                               // from 0 to below 1
    void NextBytes(std::span<uint8_t> buffer);

    static std::array<int32_t, 56> Table(int32_t seed);
    static std::array<int32_t, 56> FreshTable();
  };

  SAVED(List)
  Random random;
  uint32_t mathRandom = Advance(static_cast<uint32_t>(random.Next()));  // for directions

  static RND& Instance();  // for what isn't saved

  float Value() { return static_cast<float>(random.NextDouble()); }
  int Next(int max) { return random.Next(max); }
  int Next(int min, int max) { return random.Next(min, max); }
  int NextInclusive(int min, int max) { return random.Next(min, max + 1); }
  float Next(float max) { return Value() * max; }
  float Next(float min, float max) { return (max - min) * Value() + min; }
  glm::vec2 Next(glm::vec2 min, glm::vec2 max);
  glm::vec3 Next(glm::vec3 min, glm::vec3 max);
  glm::vec2 NextDirection();  // of length 1

  template <class List>
  auto& Element(List& list) {
    if (std::empty(list)) throw Engine::ArgumentError("There is nothing to choose from");
    return list[static_cast<size_t>(Next(static_cast<int>(std::size(list))))];
  }
  template <class List>
  void Shuffle(List& list) {
    for (int left = static_cast<int>(std::size(list)); left > 1;) {
      const int picked = random.Next(left--);
      std::swap(list[static_cast<size_t>(picked)], list[static_cast<size_t>(left)]);
    }
  }

 private:
  static uint32_t Advance(uint32_t state);
};

// Rolls that succeed as often as asked, but with shorter streaks: the chance grows with every failure. Chances are in
// whole percent. Roll on the stored value, not on a copy.
struct PseudoRandom {
  SAVED(List)
  NumInt n;       // attempts since the last success
  NumBool ready;  // warmed up by the first roll, so that it starts from the middle of a streak

  bool Get(float chance);

 private:
  bool Roll(float factor);
};

}  // namespace Core
