#include <gtest/gtest.h>

#include "core/Global.h"
#include "core/UnmanagedParameter.h"

namespace Core {
namespace {

struct Health {
  MODIFIABLE
  Num max, current = max;
};
struct Mixed {
  static constexpr int firstKey = 1;
  std::string name;
  MODIFIABLE
  Num damage;
  UnmanagedEnum<Global::DamageType> type;
  NumInt count;
};

TEST(UnmanagedParameter, HoldsBaseAndCurrentValue) {
  const Health health{50.f};
  EXPECT_EQ(health.current.Get(), 50.f);
  NumInt number = 7;
  EXPECT_EQ(number.Add(3), 10);
  EXPECT_EQ(number.Divide(0), 0);
  number.Set(INT32_MAX);
  EXPECT_EQ(number.Add(1), INT32_MIN);
  EXPECT_EQ(number.Divide(-1), INT32_MIN);
  EXPECT_THROW(NumBool(true).Add(true), Engine::NotImplementedError);
}

TEST(UnmanagedParameter, IsFoundByItsPlace) {
  static_assert(statOf<&Health::max> == 0 && statOf<&Health::current> == 1);
  static_assert(statOf<&Mixed::damage> == 2 && statOf<&Mixed::count> == 4);
}

TEST(UnmanagedEnum, KnowsFlagsAndNames) {
  const UnmanagedEnum<Global::SkillType> tags = Global::SkillType::Fire | Global::SkillType::Aoe;
  EXPECT_TRUE(tags.HasFlag(Global::SkillType::Fire) && tags.HasFlag(Global::SkillType::None));
  EXPECT_FALSE(tags.HasFlag(Global::SkillType::Ice));
  const Engine::ValueType& described = Engine::valueType<Mixed>();
  EXPECT_EQ(described.fields[2].type->kind, Engine::ValueKind::Enumeration);
  EXPECT_EQ(described.fields[3].type->element, &Engine::valueType<int>());
  static_assert(Engine::enumName(Global::UnitClass::BigGuy) == "BigGuy" &&
                static_cast<int>(Global::UnitClass::BigGuy) == 75);
  static_assert(static_cast<int>(Global::ColorEntry::txt_timer_bossname) == 84);
}

}  // namespace
}  // namespace Core
