#include "combat/skills/SpecialAttacks.h"

#include "Arena.h"
#include "assets/Passives.h"
#include "combat/projectiles/TraceSystems.h"
#include "combat/skills/TargetFinder.h"

namespace Systems {
namespace {

using SpecialAttackTest = ArenaTest;

TEST_F(SpecialAttackTest, CallsHelpersUpToItsCapacity) {
  const auto system = Norvec::Make<SummonSystem>(world);
  const auto creator = world.Subscribe<UnitSpawningMessage>([&](const auto& message) {
    EXPECT_TRUE(message.immediate);
    const Entity unit = field.AddUnit(message.position, message.targetType.value);
    world.Publish(UnitSpawnedMessage{unit});
  });
  const Entity hive = Give(player, "beehive");
  const auto& summoner = hive.Get<Summoner>();
  std::vector<Entity> bees;
  for (int i = 0; i < summoner.capacity; ++i) {
    EXPECT_FALSE(hive.IsEnabled<Disabled>());
    world.Publish(SummonerMessage{hive, {50, 0}, summoner.unitId, player.Get<TargetType>(), summoner.capacity, false});
    bees.push_back(All<CreatedBy, RVOAgent>().back());
  }
  EXPECT_TRUE(hive.IsEnabled<Disabled>());
  EXPECT_FALSE(TargetFinder(world).Find(hive)) << "whatever triggers it";
  EXPECT_EQ(bees[0].Get<MovementTarget>(), MovementTarget::Unit(player));
  bees[0].Set<Dying>();
  EXPECT_FALSE(hive.IsEnabled<Disabled>());
}

TEST_F(SpecialAttackTest, RushesAtItsTarget) {
  const auto system = Norvec::Make<ChargeSystem>(world);
  field.AddUnit({0, 60}, TargetType::ENEMY | TargetType::GROUND, 8, 0);
  field.Live(0.2f);
  player.Set(KnockbackReceiver{true});
  const Entity ram = Give(player, "ram");
  Run<SkillExecutionSystem>();
  const Entity carrier = The<ChargeMessage>();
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
    modify<&Attack::damage>(skill, ModifierType::Multiplicative, 2, player);
    Run<SkillExecutionSystem>();
    return skill;
  };
  const Entity stomp = fire("stomp"), meteorite = fire("meteorite"), ram = fire("ram");
  world.Publish(ChargeMessage(The<ChargeMessage>().Get<ChargeMessage>()));
  EXPECT_EQ(The<Charging>().Get<Charging>().damage, 2 * ram.Get<Charge>().damage);
  const float wave = stomp.Get<Ecs::Markable<Attack, ShockWave>>().value.damage;
  EXPECT_EQ(The<ShockWaveData>().Get<ShockWaveData>().damage, 2 * wave);
  const Entity meteor = The<Meteorite, Payload>();
  EXPECT_EQ(meteor.Get<Meteorite>().burnDamage, 2 * meteorite.Get<Meteorite>().burnDamage);
}

}  // namespace
}  // namespace Systems
