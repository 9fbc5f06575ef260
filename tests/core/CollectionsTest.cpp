#include <gtest/gtest.h>

#include "core/CompositeDictionary.h"
#include "core/InspectedHashSet.h"
#include "core/LRUCache.h"
#include "core/SimpleTree.h"
#include "core/SparseRange.h"

namespace Core {
namespace {

TEST(SparseRange, LeadsAroundItsHoles) {
  const struct {
    int size;
    std::vector<int> holes, wanted;
  } cases[] = {{6, {}, {0, 1, 2, 3, 4, 5}}, {6, {4, 1, 2, 1}, {0, 3, 5, 0, 3, 5}}, {6, {4, 5}, {0, 1, 2, 3, 0, 1}}};
  for (const auto& [size, holes, wanted] : cases) {
    SparseRange range(size);
    for (const int hole : holes) range.AddHoleIndex(hole);
    for (int i = 0; i < size; ++i) EXPECT_EQ(range[i], wanted[static_cast<size_t>(i)]);
    EXPECT_THROW(range[size], Engine::OutOfRangeError);
  }
  SparseRange range(3);
  EXPECT_EQ(range.FillRatio(), 1);
  for (int i = 0; i < 3; ++i) range.AddHoleIndex(i);
  EXPECT_TRUE(range.IsEmpty());
  EXPECT_EQ(range.FillRatio(), 0);
  EXPECT_EQ(range.GetHolesIndexes(), (std::vector{0, 1, 2}));
  EXPECT_THROW(range[0], Engine::InvalidOperationError);
}

TEST(LRUCache, ForgetsWhatWasNotAskedForTheLongest) {
  LRUCache<std::string, int> cache(2);
  cache.Add("a", 1);
  cache.Add("b", 2);
  EXPECT_EQ(*cache.Get("a"), 1);
  cache.Add("c", 3);
  EXPECT_EQ(cache.Get("b"), nullptr);
  EXPECT_EQ(*cache.Get("a"), 1);
  cache.Add("a", 4);
  EXPECT_EQ(*cache.Get("a"), 4);
  EXPECT_EQ(*cache.Get("c"), 3);
}

TEST(CompositeDictionary, HidesWhatItLeavesAlone) {
  const std::map<char, int> linked{{'a', 9}, {'b', 2}};
  CompositeDictionary<char, int> all([&]() -> const auto& { return linked; });
  all.Set('a', 1);
  EXPECT_EQ(all.ToDictionary(), (std::map<char, int>{{'a', 1}, {'b', 2}}));
  EXPECT_EQ(*all.Find('b'), 2);
  EXPECT_EQ(all.Find('c'), nullptr);
  EXPECT_FALSE(all.Remove('b'));
  all.Clear();
  EXPECT_EQ(*all.Find('a'), 9);
}

TEST(InspectedHashSet, KnowsWhenItIsWalked) {
  InspectedHashSet<int> set;
  set.insert({3, 1});
  int sum = 0;
  for (const int outer : set.GetEnumerator())
    for (const int inner : set.GetEnumerator()) sum += set.IsEnumerated() ? outer * inner : 0;
  EXPECT_EQ(sum, 16);
  EXPECT_FALSE(set.IsEnumerated());
}

TEST(SimpleTree, FindsWhatComesFirst) {
  SimpleTree<int> root(1);
  root.Add(5).Add(4);
  root.Add(2);
  const auto firstEven = [](SimpleTree<int>& tree) { return tree.Find([](int value) { return value % 2 == 0; }); };
  ASSERT_TRUE(firstEven(root));
  EXPECT_EQ(firstEven(root)->Value, 4);
  EXPECT_EQ(firstEven(root)->parent->parent, &root);
  EXPECT_EQ(firstEven(root)->Find([](int value) { return value == 2; }), nullptr);
}

}  // namespace
}  // namespace Core
