#include "engine/Reflection.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

struct Wrapped {
  Wrapped(float plain = 0) : value(plain) {}
  float value;
  bool operator==(const Wrapped&) const = default;
};
struct Inner {
  int id;
};
struct Mixed {
  static constexpr int setup = 3;
  Wrapped max, current = max;
  std::string name;
  glm::vec2 place;
  std::vector<int> list;
  Inner inner;
  bool flag{};
};
struct Twin {
  static constexpr int setup = 4;
  Wrapped max, current;
};
struct Other {
  Wrapped max, current;
};
struct Nothing {};

TEST(Reflection, ReadsFieldsOfAggregates) {
  static_assert(fieldCount<Mixed> == 7 && fieldCount<Nothing> == 0 && fieldCount<Inner> == 1);
  static_assert(fieldName<Mixed, 1> == "current" && fieldName<Mixed, 6> == "flag");
  static_assert(sameFields<Twin, Other>() && !sameFields<Twin, Mixed>());
  std::string names;
  const Mixed mixed{50.f};
  EXPECT_EQ(mixed.current.value, 50.f);
  forEachField(mixed, [&](std::string_view name, const auto&) { names += std::string(name) + ' '; });
  EXPECT_EQ(names, "max current name place list inner flag ");
  EXPECT_TRUE(typeName<Mixed>.ends_with("Mixed"));
  EXPECT_EQ(typeName<Wrapped>, typeName<decltype(Mixed::max)>);
}

TEST(Reflection, ComparesAndHashesByFields) {
  EXPECT_TRUE(equal(Inner{4}, Inner{4}));
  EXPECT_FALSE(equal(Inner{4}, Inner{5}));
  EXPECT_EQ(hashOf(Inner{4}), hashOf(Inner{4}));
  EXPECT_NE(hashOf(Inner{4}), hashOf(Inner{5}));
}

}  // namespace
}  // namespace Engine
