/*
 * Checks attacks that do more than hurt: calling helpers, charging at a target, and the waves and
 * fires whose damage grows with the skill. Helpers are linked to their skill by CreatedBy, and a
 * skill with its full number of them is Disabled. HelpersTest publishes the summoning messages
 * itself and makes the units that SummonSystem asks for, while the other tests let
 * SkillExecutionSystem build the attack and then look into its payloads.
 */
#include "combat/skills/SpecialAttacks.h"

#include "Arena.h"
#include "assets/Passives.h"
#include "combat/projectiles/TraceSystems.h"
#include "combat/skills/TargetFinder.h"

namespace Systems {
namespace {

using SpecialAttackTest = ArenaTest;

struct HelpersTest : ArenaTest {
  // Fills the skill to its capacity. It must stay enabled before each call and be disabled after
  // the last one.
  std::vector<Entity> CallAll(Entity skill) {
    const auto& summoner = skill.Get<Summoner>();
    std::vector<Entity> helpers;
    for (int i = 0; i < summoner.capacity; ++i) {
      EXPECT_FALSE(skill.IsEnabled<Disabled>());
      const TargetType side = skill.Get<Owner>().value.Get<TargetType>();
      world.Publish(SummonerMessage{skill, {50, 0}, summoner.unitId, side, summoner.capacity, false});
      // All keeps the order of creation, so the last one is the helper just called.
      helpers.push_back(All<CreatedBy, RVOAgent>().back());
    }
    EXPECT_TRUE(skill.IsEnabled<Disabled>());
    return helpers;
  }
  // Those alive who were called by that skill.
  int CountOf(Entity skill) {
    // A helper without health may still exist as an entity, so health decides and not mere
    // presence.
    return static_cast<int>(std::ranges::count_if(All<CreatedBy, RVOAgent>(), [&](Entity unit) {
      return unit.Get<CreatedBy>().value == skill && unit.Get<Health>().current > 0;
    }));
  }

  std::unique_ptr<SummonSystem> system = Norvec::Make<SummonSystem>(world);
  // Plays the part of whoever makes the units: it answers each request at once with a unit of 10
  // health and reports it by UnitSpawnedMessage.
  Norvec::Subscription creator = world.Subscribe<UnitSpawningMessage>([this](const auto& message) {
    EXPECT_TRUE(message.immediate);
    const Entity unit = field.AddUnit(message.position, message.targetType.value);
    unit.Set(Health{10});
    world.Publish(UnitSpawnedMessage{unit});
  });
};

TEST_F(HelpersTest, BelongToTheirCard) {
  const Entity first = Give(player, "beehive"), second = Give(player, "beehive");
  for (const Entity hive : {first, second}) CallAll(hive);
  // Stashed and taken back before any step, the card keeps its helpers; further down a step runs
  // while a card is stashed, and they are gone.
  first.Set<Stashed>();
  first.Remove<Stashed>();
  system->Run(0);
  EXPECT_EQ(CountOf(first), 4) << "it was put back before the fight went on";

  // The better card exists before the old ones are marked, so the next step finds an heir. It
  // takes 7 of the 4 + 4 helpers, and the one left over goes.
  const Entity merged = DataAccess::EntityFacade::GetSkill(world, "beehive", 2, player, 0);
  for (const Entity hive : {first, second}) hive.Set<Disposing>();
  system->Run(0);
  EXPECT_EQ(CountOf(merged), 7);
  EXPECT_EQ(CountOf(first) + CountOf(second), 0) << "there is no room for them all";
  EXPECT_TRUE(merged.IsEnabled<Disabled>());
  merged.Set<Stashed>();
  system->Run(0);
  EXPECT_EQ(CountOf(merged), 0);

  const Entity third = Give(player, "beehive");
  CallAll(third);
  merged.Remove<Stashed>();
  // Sold tells a sale from a merger. The merged card is back with none of its 7 places taken, yet
  // it must not inherit these helpers.
  third.Set<Sold>();
  third.Set<Disposing>();
  system->Run(0);
  EXPECT_EQ(CountOf(merged) + CountOf(third), 0) << "a better one has room, but is another card";

  const Entity spider = field.AddEnemy({90, 0});
  const Entity brood = Give(spider, "call spiders");
  CallAll(brood);
  // The skill is gone altogether, not just marked, and its 6 helpers still stay because their
  // owner is an enemy.
  brood.Dispose();
  system->Run(0);
  EXPECT_EQ(CountOf(brood), 6) << "those of enemies outlive them";
}

TEST_F(HelpersTest, AreNoMoreThanTheirSkillMayHave) {
  const Entity hive = Give(player, "beehive");
  const std::vector<Entity> bees = CallAll(hive);
  EXPECT_FALSE(TargetFinder(world).Find(hive)) << "whatever triggers it";
  EXPECT_EQ(bees[0].Get<MovementTarget>(), MovementTarget::Unit(player));
  // A dying helper frees its place at once, without a step of the system.
  bees[0].Set<Dying>();
  EXPECT_FALSE(hive.IsEnabled<Disabled>());
}

TEST_F(SpecialAttackTest, CallsNobodyIntoItsTarget) {
  const Entity spider = field.AddUnit({30, 0}, TargetType::ENEMY | TargetType::GROUND, 8, 0, 100);
  field.Live(0.2f);
  const Entity brood = Give(spider, "call spiders");
  // A single place could be right by chance, so twenty are collected.
  for (int i = 0; i < 20; ++i) {
    Run<SkillExecutionSystem>();
    brood.Remove<Cooling>();
    spider.Disable<Busy>();
  }
  const auto places = All<PayloadContainer, Position>();
  // Without this count the loop below would also pass on an empty list.
  EXPECT_EQ(places.size(), 20u);
  // The player, who is the target, stands at (0, 0), so the length of a position is its distance
  // from him; it must be at least 22.
  for (const Entity place : places) EXPECT_GE(glm::length(place.Get<Position>().value), 9 + 5 + 8);
}

TEST_F(SpecialAttackTest, RushesAtItsTarget) {
  const auto system = Norvec::Make<ChargeSystem>(world);
  field.AddUnit({0, 60}, TargetType::ENEMY | TargetType::GROUND, 8, 0);
  field.Live(0.2f);
  // Enabled beforehand, so that finding it disabled below can only be due to the charge.
  player.Set(KnockbackReceiver{true});
  const Entity ram = Give(player, "ram");
  Run<SkillExecutionSystem>();
  const Entity carrier = The<ChargeMessage>();
  // Publishes by hand what the attack carries. The message is a copy; the carrier keeps its own,
  // which is read again below.
  world.Publish(ChargeMessage(carrier.Get<ChargeMessage>()));
  EXPECT_EQ(player.Get<Velocity>().value.Get(), glm::vec2(0, 330));
  EXPECT_TRUE(player.IsEnabled<Busy>() && player.Has<Controlled>() && !player.Get<KnockbackReceiver>().enabled);
  EXPECT_EQ(The<Charging>().Get<Charging>().damage, ram.Get<Charge>().damage);
  EXPECT_EQ(The<Charging>().Get<Source>().value, ram);  // who lives as long
  EXPECT_NEAR(carrier.Get<ChargeMessage>().speedMultiplier, 330.f / 80, 0.001f);
  EXPECT_TRUE(ram.Has<Cooling>());
}

TEST_F(SpecialAttackTest, GrowsWithTheDamageOfItsSkill) {
  const auto system = Norvec::Make<ChargeSystem>(world);
  field.AddEnemy({0, 60});
  field.Live(0.2f);
  const auto fire = [&](const char* name) {
    const Entity skill = Give(player, name);
    // The modifier is in place before the skill fires, because the attack is built with the damage
    // of that moment.
    modify<&Attack::damage>(skill, ModifierType::Multiplicative, 2, player);
    Run<SkillExecutionSystem>();
    return skill;
  };
  // Busy is not cleared between the three, so each has to fire while the attacks before it are
  // under way.
  const Entity stomp = fire("stomp"), meteorite = fire("meteorite"), ram = fire("ram");
  world.Publish(ChargeMessage(The<ChargeMessage>().Get<ChargeMessage>()));
  // Only Attack::damage was modified. The skill's own charge damage keeps its old value, and the
  // charge made from it carries double.
  EXPECT_EQ(The<Charging>().Get<Charging>().damage, 2 * ram.Get<Charge>().damage);
  const float wave = stomp.Get<Ecs::Markable<Attack, ShockWave>>().value.damage;
  EXPECT_EQ(The<ShockWaveData>().Get<ShockWaveData>().damage, 2 * wave);
  // The skill has a Meteorite too; asking for Payload as well leaves only the shot.
  const Entity meteor = The<Meteorite, Payload>();
  EXPECT_EQ(meteor.Get<Meteorite>().burnDamage, 2 * meteorite.Get<Meteorite>().burnDamage);
}

}  // namespace
}  // namespace Systems
