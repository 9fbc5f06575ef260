#include "ecs/ListPool.h"

#include <gtest/gtest.h>

namespace Core {
namespace {

TEST(ListPool, GivesBackTheLastOneEmptyAndRoomy) {
  const int* storage;
  {
    auto list = ListPool<int>::Claim(50);
    list->assign({1, 2, 3});
    storage = list->data();
    auto moved = std::move(list);
    EXPECT_EQ(moved->size(), 3u);
  }
  const auto again = ListPool<int>::Claim(2), other = ListPool<int>::Claim();
  EXPECT_TRUE(again->empty());
  EXPECT_GE(again->capacity(), 50u);
  EXPECT_EQ(again->data(), storage);
  EXPECT_NE(other->data(), storage);
}

TEST(ListPool, TakesWhatAPipelineYields) {
  const std::vector<int> source = {1, 2, 3};
  const auto tens = std::views::transform([](int i) { return i * 10; });
  const auto list = ListPool<int>::Claim(source | tens | std::views::filter([](int i) { return i > 15; }));
  EXPECT_EQ(*list, (std::vector{20, 30}));
}

TEST(HashSetPool, SetsKeepTheOrderOfArrivalAndStartEmpty) {
  for (const int first : {0, 1000}) {
    auto set = HashSetPool<int>::Claim(std::vector{first + 9, first + 9, first + 4});
    EXPECT_EQ(std::vector(set->begin(), set->end()), (std::vector{first + 9, first + 4}));
    for (int i = 0; i < 300; ++i) EXPECT_EQ(set->Add(first + i), i != 9 && i != 4);
    EXPECT_EQ(set->Count(), 300);
    EXPECT_TRUE(set->Contains(first + 299) && !set->Contains(first + 300));
  }
}

}  // namespace
}  // namespace Core
