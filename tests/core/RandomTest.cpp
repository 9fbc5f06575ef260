#include <gtest/gtest.h>

#include "core/RND.h"
#include "core/WeightedList.h"
#include "engine/Random.h"

namespace Core {
namespace {

TEST(RND, RepeatsFromASeedAndFromItsSavedState) {
  // Saved runs rely on the sequence.
  RND::Random zero = RND::Random::Seeded(0);
  EXPECT_EQ(zero.Next(), 1559595546);
  EXPECT_EQ(zero.Next(), 1755192844);

  Engine::Random::seed(7);
  RND first;
  Engine::Random::seed(7);
  RND second;
  for (int i = 0; i < 100; ++i) first.Value(), second.Value();
  RND restored{second.random, second.mathRandom};
  for (int i = 0; i < 100; ++i) {
    ASSERT_EQ(first.random.Next(), restored.random.Next());
    ASSERT_EQ(first.NextDirection(), restored.NextDirection());
  }
}

TEST(RND, IsAnOpenBookForSaves) {
  const Engine::ValueType& random = *Engine::valueType<RND>().fields[0].type;
  EXPECT_EQ(random.fields[2].name, "SeedArray");
  const RND rnd;
  EXPECT_EQ(random.fields[2].type->count(&rnd.random.SeedArray), 56u);
}

TEST(RND, SurvivesDamagedSaves) {
  RND::Random random = RND::Random::Seeded(1);
  random.inext = -7;
  random.inextp = INT_MAX;
  random.SeedArray.fill(INT_MIN);
  random.SeedArray[20] = INT_MAX;
  for (int i = 0; i < 200; ++i) ASSERT_GE(random.Next(), 0);
}

TEST(RND, KeepsToItsRanges) {
  RND rnd;
  std::array<int, 4> counts{};
  for (int i = 0; i < 4000; ++i) {
    ++counts[static_cast<size_t>(rnd.NextInclusive(3, 6) - 3)];
    const int wide = rnd.Next(INT_MIN, INT_MAX);
    ASSERT_LT(wide, INT_MAX);
    const glm::vec2 point = rnd.Next(glm::vec2(1, -2), glm::vec2(2, -1));
    ASSERT_TRUE(point.x >= 1 && point.x <= 2 && point.y >= -2 && point.y <= -1);
    ASSERT_NEAR(glm::length(rnd.NextDirection()), 1, 1e-6);
  }
  for (const int count : counts) EXPECT_NEAR(count, 1000, 200);
  const std::vector<int> nothing;
  EXPECT_THROW(rnd.Element(nothing), Engine::ArgumentError);
  std::vector<int> cards{1, 2, 3, 4, 5};
  rnd.Shuffle(cards);
  std::sort(cards.begin(), cards.end());
  EXPECT_EQ(cards, (std::vector{1, 2, 3, 4, 5}));
}

TEST(PseudoRandom, SucceedsAsOftenAsAsked) {
  for (const float chance : {0.f, 1.f, 10.f, 50.f, 95.f, 250.f}) {
    PseudoRandom roll;
    int successes = 0;
    for (int i = 0; i < 20000; ++i) successes += roll.Get(chance);
    EXPECT_NEAR(successes, 200 * std::min(chance, 100.f), 300) << chance;
  }
}

// A generator whose next value is the given one, as nearly as it can be.
RND drawing(double value) {
  RND rnd;
  rnd.random.SeedArray[1] = static_cast<int>(value * INT_MAX);
  rnd.random.SeedArray[22] = 0;
  rnd.random.inext = 0;
  rnd.random.inextp = 21;
  return rnd;
}

std::vector<float> sums(const auto& list) {
  std::vector<float> all;
  for (const auto& thing : list.elements) all.push_back(thing.csum);
  return all;
}

TEST(WeightedList, DrawsByWeight) {
  WeightedList<int> list;
  list.Init(std::vector{0, 1, 2}, [](int i) { return i == 1 ? 2 : 1; });
  EXPECT_EQ(sums(list), (std::vector<float>{1, 3, 4}));
  for (const auto& [value, index] : {std::pair(0., 0), {0.2, 0}, {0.3, 1}, {0.5, 1}, {0.8, 2}, {0.9999, 2}}) {
    RND rnd = drawing(value);
    EXPECT_EQ(list.GetRandomIndex(rnd), static_cast<size_t>(index)) << value;
  }
  list.Disable(0);
  EXPECT_EQ(sums(list), (std::vector<float>{0, 2, 3}));
  RND lowest = drawing(0);
  EXPECT_EQ(list.GetElement(lowest), 1) << "a disabled element was drawn";
  list.Enable(0);
  EXPECT_EQ(sums(list), (std::vector<float>{1, 3, 4}));
  for (int i = 0; i < 3; ++i) list.Disable(i);
  EXPECT_FALSE(list.HasAvailableElements());
  EXPECT_FALSE(WeightedList<int>().HasAvailableElements());
}

TEST(WeightedList, DynamicOnesPreferWhatWasDrawnLess) {
  WeightedList<std::string> list{.factor = 2};
  list.Init(std::vector<std::string>{"a", "b", "c"});
  for (int i = 0; i < 2; ++i) {
    RND first = drawing(0);
    EXPECT_EQ(list.GetElement(first), "a");
  }
  EXPECT_EQ(sums(list), (std::vector<float>{0.25, 1.25, 2.25}));
  list.Disable("b");
  list.UpdatePickCount("c", 3);
  list.UpdatePickCount("a", 1);
  EXPECT_EQ(sums(list), (std::vector<float>{0.25, 0.25, 1.25}));
  list.AdjustWeights();
  list.Enable("b");
  EXPECT_EQ(list.elements[1].pickCount, 3);
  EXPECT_EQ(sums(list), (std::vector<float>{1, 2, 3}));
}

TEST(WeightedList, RemembersPicksFromChangingLists) {
  std::map<char, int> picks{{'a', 3}, {'b', 1}};
  RND middle = drawing(0.5);  // of the weights 1/8, 1/2 and 1
  EXPECT_EQ(GetElementUsingHistory(std::vector{'a', 'b', 'c'}, picks, 2, middle), 'c');
  EXPECT_EQ(picks['c'], 1);
  RND again = drawing(0.5);  // now of 1/4, 1 and 1
  EXPECT_EQ(GetElementUsingHistory(std::vector{'a', 'b', 'c'}, picks, 2, again), 'b');
}

}  // namespace
}  // namespace Core
