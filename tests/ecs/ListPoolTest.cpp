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
  EXPECT_EQ(*ListPool<int>::Claim(source | tens | std::views::filter([](int i) { return i > 15; })),
            (std::vector{20, 30}));
  EXPECT_EQ(HashSetPool<int>::Claim(std::vector{4, 4, 5})->size(), 2u);
}

}  // namespace
}  // namespace Core
