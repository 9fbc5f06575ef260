#include <gtest/gtest.h>

#include "data/ModifierManager.h"
#include "data/Movement.h"
#include "ecs/ComponentCloner.h"
#include "ecs/EntityContainers.h"

namespace Data {
namespace {

using namespace Components;

struct ModifierTest : testing::Test {
  ModifierTest() { ModifierManager::Get().RegisterWorld(world); }
  ~ModifierTest() override { ModifierManager::Get().UnregisterWorld(world); }

  int LivingModifiers() { return world.GetEntities().With<Modifier>().Without<Disposing>().AsSet()->Count(); }

  Norvec::World world;
  Entity unit = world.CreateEntity(), other = world.CreateEntity(), passive = world.CreateEntity();
};

TEST_F(ModifierTest, ApplyByPriorityThenByAge) {
  unit.Set(Health{10.f});
  Health& health = unit.Get<Health>();
  const Entity sources[] = {passive, other, unit};
  health.AddModifier(0, 2.f, ModifierType::Multiplicative, unit, sources[0]);
  health.AddModifier(0, 5.f, ModifierType::Additive, unit, sources[1]);
  EXPECT_EQ(health.max, 30.f);
  health.AddModifier(0, 7.f, ModifierType::Reset, unit, sources[2]);
  EXPECT_EQ(health.max, 7.f);
  health.max.Set(1);
  EXPECT_EQ(health.max, 7.f);
  EXPECT_TRUE(health.max.RemoveModifier(sources[2]));
  EXPECT_FALSE(health.max.RemoveModifier(sources[2]));
  EXPECT_EQ(health.max, 12.f);
  EXPECT_EQ(health.current, 10.f);
  health.max.AddModifier<Health>(unit, 0, passive, ModifierType::AdditiveClamp, glm::vec3(5, 0, 8));
  EXPECT_EQ(health.max, 16.f) << "the sum of 1, 5 and 5 is held to 8";
  EXPECT_THROW(health.AddModifier(0, 1, ModifierType::Additive, unit, passive), Engine::KeyNotFoundError);
}

TEST_F(ModifierTest, ScaleWholeNumbersDownwards) {
  const struct {
    int base;
    float factor;
    int expected;
  } table[] = {{7, 1.5f, 10}, {-7, 1.5f, -11}, {INT32_MAX, 2, INT32_MAX}, {INT32_MIN, 2, INT32_MIN}};
  for (const auto& row : table) {
    unit.Set(ExperienceReceiver{row.base});
    auto& level = unit.Get<ExperienceReceiver>().firstLevel;
    level.AddModifier<ExperienceReceiver>(unit, 0, passive, ModifierType::Multiplicative, row.factor);
    EXPECT_EQ(level, row.expected);
  }
}

TEST_F(ModifierTest, ClonesGetChainsOfTheirOwn) {
  unit.Set(Health{10.f});
  unit.Get<Health>().AddModifier(0, 5.f, ModifierType::Additive, unit, passive);
  unit.Set(Velocity{glm::vec2(1, 0)});
  unit.Get<Velocity>().value.AddModifier({&Norvec::typeOf<Velocity>(), 0, {}}, passive, ModifierType::Reset,
                                         glm::vec2(0, 0));  // nobody named as holder
  Norvec::ComponentCloner cloner;
  const Entity copy = unit.CopyTo(world, cloner);
  EXPECT_EQ(LivingModifiers(), 4);
  EXPECT_EQ(copy.Get<Health>().max, 15.f);
  EXPECT_TRUE(copy.Get<Health>().max.RemoveModifier(passive));
  EXPECT_TRUE(copy.Get<Velocity>().value.RemoveModifier(passive));
  EXPECT_EQ(copy.Get<Health>().max, 10.f);
  EXPECT_EQ(copy.Get<Velocity>().value.Get(), glm::vec2(1, 0));
  EXPECT_TRUE(unit.Get<Health>().max.HasModifier(passive) && unit.Get<Velocity>().value.HasModifier(passive));
  unit.Dispose();
  EXPECT_EQ(LivingModifiers(), 0);
}

TEST_F(ModifierTest, ChainsGoWithTheirHolderAlone) {
  unit.Set(Health{10.f});
  other.Set(Health{10.f});
  unit.Get<Health>().AddModifier(0, 5.f, ModifierType::Additive, unit, passive);
  other.Get<Health>().AddModifier(1, 5.f, ModifierType::Additive, other, passive);
  unit.Dispose();
  EXPECT_EQ(LivingModifiers(), 1);
  EXPECT_EQ(other.Get<Health>().current, 15.f);
  other.Remove<Health>();
  EXPECT_EQ(LivingModifiers(), 0);
}

TEST_F(ModifierTest, OutliveWhoeverPutThemOnAnothersNumber) {
  unit.Set(Health{10.f});
  Health& health = unit.Get<Health>();
  health.AddModifier(0, 5.f, ModifierType::Additive, passive, other);
  health.AddModifier(0, 2.f, ModifierType::Multiplicative, unit, unit);
  passive.Dispose();
  EXPECT_EQ(LivingModifiers(), 2);
  health.max.Set(20);
  EXPECT_EQ(health.max, 50.f);
}

// As a projectile gets the attack of its skill, and its damage the amount of that attack.
TEST_F(ModifierTest, StayWithTheNumberThatOthersAreCopiedFrom) {
  unit.Set(Health{10.f});
  unit.Get<Health>().AddModifier(0, 5.f, ModifierType::Additive, unit, passive);
  other.Set(unit.Get<Health>());
  const Entity third = world.CreateEntity();
  third.Set(Lifetime{unit.Get<Health>().max});
  third.Get<Lifetime>().value.Add(1);
  EXPECT_EQ(third.Get<Lifetime>().value, 16.f);
  third.Dispose();
  EXPECT_EQ(LivingModifiers(), 1);

  other.Get<Health>().AddModifier(0, 2.f, ModifierType::Multiplicative, other, unit);
  EXPECT_EQ(other.Get<Health>().max, 30.f);
  EXPECT_TRUE(other.Get<Health>().max.RemoveModifier(passive));
  EXPECT_EQ(other.Get<Health>().max, 20.f);
  other.Dispose();
  unit.Get<Health>().max.Set(20);
  EXPECT_EQ(unit.Get<Health>().max, 25.f);
  EXPECT_EQ(LivingModifiers(), 1);
}

TEST_F(ModifierTest, StayWhenACopyGoesThatKnewTheChainLonger) {
  unit.Set(Health{10.f});
  Num& max = unit.Get<Health>().max;
  max.AddModifier<Health>(unit, 0, passive, ModifierType::Additive, 5.f);
  max.AddModifier<Health>(unit, 0, other, ModifierType::Multiplicative, 2.f);
  other.Set(Lifetime{max});
  max.RemoveModifier(passive);
  other.Remove<Lifetime>();
  EXPECT_EQ(max, 20.f);
  EXPECT_EQ(LivingModifiers(), 1);
}

TEST_F(ModifierTest, KeepTheirOrderThroughASave) {
  unit.Set(Health{10.f});
  Num& max = unit.Get<Health>().max;
  for (const float amount : {4.f, 9.f}) unit.Get<Health>().AddModifier(0, amount, ModifierType::Reset, unit, passive);
  unit.Get<Health>().AddModifier(0, 5.f, ModifierType::Additive, unit, passive);
  std::vector<Modifier> saved;
  for (Entity e = max.modifierListHead; e.IsAlive(); e = e.Get<Modifier>().eNext) saved.push_back(e.Get<Modifier>());
  Num restored = 10;
  for (auto it = saved.rbegin(); it != saved.rend(); ++it)
    ModifierManager::Get().RestoreModifier(world, it->place, it->eSource, restored.modifierListHead, it->type, 0.f,
                                           it->amount, it->priority);
  restored.ApplyModifiers();
  EXPECT_EQ(max, 9.f);
  EXPECT_EQ(restored, 9.f);
}

}  // namespace
}  // namespace Data
