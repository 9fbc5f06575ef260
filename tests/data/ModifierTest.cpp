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
  modify<&Health::max>(unit, ModifierType::Multiplicative, 2.f, sources[0]);
  modify<&Health::max>(unit, ModifierType::Additive, 5.f, sources[1]);
  EXPECT_EQ(health.max, 30.f);
  modify<&Health::max>(unit, ModifierType::Reset, 7.f, sources[2]);
  EXPECT_EQ(health.max, 7.f);
  health.max.Set(1);
  EXPECT_EQ(health.max, 7.f);
  EXPECT_TRUE(unmodify<&Health::max>(unit, sources[2]));
  EXPECT_FALSE(unmodify<&Health::max>(unit, sources[2]));
  EXPECT_EQ(health.max, 12.f);
  EXPECT_EQ(health.current, 10.f);
  modify<&Health::max>(unit, ModifierType::AdditiveClamp, glm::vec3(5, 0, 8), passive);
  EXPECT_EQ(health.max, 16.f) << "the sum of 1, 5 and 5 is held to 8";
}

TEST_F(ModifierTest, BendComponentsOfTheWorldItself) {
  world.Set(ExperienceReceiver{10});
  modify<&ExperienceReceiver::firstLevel>(world, ModifierType::Multiplicative, 1.25f, passive);
  modify<&ExperienceReceiver::firstLevel>(world, ModifierType::Additive, 2, other, 300);  // after the product
  EXPECT_EQ(world.Get<ExperienceReceiver>().firstLevel, 14);
  EXPECT_THROW(modify<&ExperienceReceiver::firstLevel>(world, ModifierType::Additive, 0.5f, passive),
               Engine::KeyNotFoundError);
  EXPECT_TRUE(unmodify<&ExperienceReceiver::firstLevel>(world, passive));
  EXPECT_EQ(world.Get<ExperienceReceiver>().firstLevel, 12);
  EXPECT_FALSE(unmodify<&Health::max>(world, passive)) << "the world has no health";
}

TEST_F(ModifierTest, ScaleWholeNumbersDownwards) {
  const struct {
    int base;
    float factor;
    int expected;
  } table[] = {{7, 1.5f, 10}, {-7, 1.5f, -11}, {INT32_MAX, 2, INT32_MAX}, {INT32_MIN, 2, INT32_MIN}};
  for (const auto& row : table) {
    unit.Set(ExperienceReceiver{row.base});
    modify<&ExperienceReceiver::firstLevel>(unit, ModifierType::Multiplicative, row.factor, passive);
    EXPECT_EQ(unit.Get<ExperienceReceiver>().firstLevel, row.expected);
  }
}

TEST_F(ModifierTest, ClonesGetChainsOfTheirOwn) {
  unit.Set(Health{10.f});
  modify<&Health::max>(unit, ModifierType::Additive, 5.f, passive);
  unit.Set(Velocity{glm::vec2(1, 0)});
  modify<&Velocity::value>(unit, ModifierType::Reset, glm::vec2(0), passive);
  Norvec::ComponentCloner cloner;
  const Entity copy = unit.CopyTo(world, cloner);
  EXPECT_EQ(LivingModifiers(), 4);
  EXPECT_EQ(copy.Get<Health>().max, 15.f);
  EXPECT_TRUE(unmodify<&Health::max>(copy, passive));
  EXPECT_TRUE(unmodify<&Velocity::value>(copy, passive));
  EXPECT_EQ(copy.Get<Health>().max, 10.f);
  EXPECT_EQ(copy.Get<Velocity>().value.Get(), glm::vec2(1, 0));
  EXPECT_TRUE(isModified<&Health::max>(unit, passive) && isModified<&Velocity::value>(unit, passive));
  unit.Dispose();
  EXPECT_EQ(LivingModifiers(), 0);
}

TEST_F(ModifierTest, ChainsGoWithTheirHolderAlone) {
  unit.Set(Health{10.f});
  other.Set(Health{10.f});
  modify<&Health::max>(unit, ModifierType::Additive, 5.f, passive);
  modify<&Health::current>(other, ModifierType::Additive, 5.f, passive);
  unit.Dispose();
  EXPECT_EQ(LivingModifiers(), 1);
  EXPECT_EQ(other.Get<Health>().current, 15.f);
  other.Remove<Health>();
  EXPECT_EQ(LivingModifiers(), 0);
}

TEST_F(ModifierTest, GoWithAnOverwrittenNumberUnlessTheNewOneHasThem) {
  unit.Set(Health{10.f});
  modify<&Health::max>(unit, ModifierType::Additive, 5, passive);
  Health health = unit.Get<Health>();
  health.current.Set(3);
  unit.Set(health);
  EXPECT_EQ(LivingModifiers(), 1);
  EXPECT_TRUE(isModified<&Health::max>(unit, passive));
  unit.Set(Health{10.f});
  EXPECT_EQ(LivingModifiers(), 0);
}

TEST_F(ModifierTest, OutliveWhoeverPutThemOnAnothersNumber) {
  unit.Set(Health{10.f});
  Health& health = unit.Get<Health>();
  modify<&Health::max>(unit, ModifierType::Additive, 5.f, passive);
  modify<&Health::max>(unit, ModifierType::Multiplicative, 2.f, unit);
  passive.Dispose();
  EXPECT_EQ(LivingModifiers(), 2);
  health.max.Set(20);
  EXPECT_EQ(health.max, 50.f);
}

// As a projectile gets the attack of its skill, and its damage the amount of that attack.
TEST_F(ModifierTest, StayWithTheNumberThatOthersAreCopiedFrom) {
  unit.Set(Health{10.f});
  modify<&Health::max>(unit, ModifierType::Additive, 5.f, passive);
  other.Set(unit.Get<Health>());
  const Entity third = world.CreateEntity();
  third.Set(Lifetime{unit.Get<Health>().max});
  third.Get<Lifetime>().value.Add(1);
  EXPECT_EQ(third.Get<Lifetime>().value, 16.f);
  third.Dispose();
  EXPECT_EQ(LivingModifiers(), 1);

  modify<&Health::max>(other, ModifierType::Multiplicative, 2.f, unit);
  EXPECT_EQ(other.Get<Health>().max, 30.f);
  EXPECT_TRUE(unmodify<&Health::max>(other, passive));
  EXPECT_EQ(other.Get<Health>().max, 20.f);
  other.Dispose();
  unit.Get<Health>().max.Set(20);
  EXPECT_EQ(unit.Get<Health>().max, 25.f);
  EXPECT_EQ(LivingModifiers(), 1);
}

TEST_F(ModifierTest, StayWhenACopyGoesThatKnewTheChainLonger) {
  unit.Set(Health{10.f});
  Num& max = unit.Get<Health>().max;
  modify<&Health::max>(unit, ModifierType::Additive, 5, passive);
  modify<&Health::max>(unit, ModifierType::Multiplicative, 2, other);
  other.Set(Lifetime{max});
  unmodify<&Health::max>(unit, passive);
  other.Remove<Lifetime>();
  EXPECT_EQ(max, 20.f);
  EXPECT_EQ(LivingModifiers(), 1);
}

TEST_F(ModifierTest, KeepTheirOrderThroughASave) {
  unit.Set(Health{10.f});
  Num& max = unit.Get<Health>().max;
  for (const float amount : {4.f, 9.f}) modify<&Health::max>(unit, ModifierType::Reset, amount, passive);
  modify<&Health::max>(unit, ModifierType::Additive, 5.f, passive);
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
