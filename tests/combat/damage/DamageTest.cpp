#include "Fight.h"

namespace Systems {
namespace {

using namespace Data::Messages;
using enum DamageType;

struct DamageTest : Fight {};

TEST_F(DamageTest, ArmourAndWeaknessDecideWhatGoesIntoHealth) {
  const struct {
    const char* what;
    std::vector<DamageEntry> hits;
    float armor, percent, health;
  } cases[] = {
      {"armour, then weakness", {{Physical, 10}}, 3, -50, 96.5f},
      {"armour leaves 1", {{Physical, 1.5f}, {Physical, 1}, {Physical, 0.5f}}, 5, 0, 97.5f},
      {"armour is for physical hits alone", {{Magical, 10}, {Direct, 5}, {Physical | Magical, 3}}, 5, 0, 82},
      {"full protection leaves 1", {{Magical, 10}, {Direct, 5}}, 0, -100, 98},
      {"twice the damage, no change to heals", {{Magical, 40}, {Heal, 30}}, 0, 100, 50},
      {"not above the maximum", {{Heal, 30}}, 0, 0, 100},
      {"heals and damage count together", {{Magical, 120}, {Heal, 30}}, 0, 0, 10},
  };
  for (const auto& [what, hits, armor, percent, health] : cases) {
    const Entity unit = AddFighter({});
    unit.Set(Armor{armor});
    unit.Set(IncomeDamageModifier{percent});
    const Entity container = CreateDamageContainer(unit, unit);
    for (const DamageEntry& hit : hits) PayloadDamageUponContainer(container, unit, hit.amount, hit.type);
    Step();
    EXPECT_FLOAT_EQ(unit.Get<Health>().current, health) << what;
    EXPECT_TRUE(unit.Get<DamageAccumulator>().accumulated.empty()) << what;
  }
}

TEST_F(DamageTest, WhatDoesNotReachHealthIsForgotten) {
  struct Reason {};
  const Entity unit = AddFighter({});
  std::vector<HealthChangedMessage> changes;
  const auto hearing = world.Subscribe<HealthChangedMessage>([&](const auto& change) { changes.push_back(change); });
  AddHealBridge<Reason>(unit);
  PayloadDamageUpon(unit, unit, unit, 40, Physical);
  Step();
  RemoveDamageBridge<Reason>(unit);
  PayloadDamageUpon(unit, unit, unit, 40, Physical).Set<Evaded>();
  const Entity hit = PayloadDamageUpon(unit, unit, unit, 7, Magical);
  Step();
  ASSERT_EQ(changes.size(), 1u);
  EXPECT_EQ(changes[0].prevValue, 100);
  EXPECT_EQ(changes[0].newValue, 93);
  EXPECT_EQ(changes[0].damage, 7);
  EXPECT_TRUE(hit.Has<Disposing>());
}

TEST_F(DamageTest, AUnitDiesOnceAndIsWholeWhenOthersHear) {
  const Entity unit = AddFighter({}), survivor = AddFighter({50, 0});
  const Entity skill = world.CreateEntity();
  skill.Set(Skill{});
  skill.Set(SkillType::Melee);
  skill.Set(Owner{unit});
  skill.Set(Cooldown{1});
  std::vector<Entity> dead;
  const auto hearing = world.Subscribe<DiedMessage>([&](const DiedMessage& message) {
    dead.push_back(message.entity);
    EXPECT_TRUE(unit.IsEnabled<Health>() && unit.Has<RVOAgent>() && !unit.Has<Dying>());
  });
  PayloadDamageUpon(unit, unit, unit, 60, Physical);
  PayloadDamageUpon(unit, unit, unit, 60, Physical);
  PayloadDamageUpon(unit, unit, survivor, 99.9f, Physical);
  Step(3);
  EXPECT_EQ(dead, std::vector{unit});
  EXPECT_TRUE(unit.Has<Dying>() && !unit.Has<RVOAgent>() && !unit.IsEnabled<Health>());
  EXPECT_TRUE(skill.Has<Cooling>() && !skill.IsEnabled<Cooldown>());
}

// As when a boss takes everybody with it: some of them have just been killed by a blow.
TEST_F(DamageTest, WhoIsKilledForTwoReasonsDiesOnce) {
  struct Doom final : DeathSystem {
    using DeathSystem::DeathSystem;
    void PostUpdate(float) override {
      for (const Entity unit : copyOf(Set->GetEntities())) Kill(unit);
    }
  };
  const Entity struck = AddFighter({});
  AddFighter({50, 0});
  struck.Get<Health>().current.Set(0);
  int deaths = 0;
  const auto hearing = world.Subscribe<DiedMessage>([&](const auto&) { ++deaths; });
  Make<Doom>(world)->Run(0.02f);
  EXPECT_EQ(deaths, 2);
}

}  // namespace
}  // namespace Systems
