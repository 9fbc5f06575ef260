#include "combat/TimerSystems.h"

#include <gtest/gtest.h>

namespace Systems {
namespace {

struct TimerTest : testing::Test {
  TimerTest() { world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>()); }
  World world;
};

TEST_F(TimerTest, CooldownsAndLifetimesEndOnceTheyAreExceeded) {
  const auto cooldowns = Norvec::Make<CooldownSystem>(world);
  const auto lifetimes = Norvec::Make<LifetimeSystem>(world);
  const Entity skill = world.CreateEntity(), shot = world.CreateEntity(), packed = world.CreateEntity();
  skill.Set(Cooldown{1});
  skill.Set(Cooling{});
  shot.Set(Lifetime{1});
  packed.Set(Lifetime{0});
  packed.Set(Payload{shot});
  for (const Entity entity : {shot, packed}) entity.Set(Expiring{});
  for (int quarter = 1; quarter <= 5; ++quarter) {
    cooldowns->Run(0.25f);
    lifetimes->Run(0.25f);
    EXPECT_EQ(skill.Has<Cooling>(), quarter <= 4);
    EXPECT_EQ(shot.Has<Disposing>(), quarter > 4);
  }
  EXPECT_FALSE(packed.Has<Disposing>());
  packed.Remove<Payload>();
  lifetimes->Run(0.25f);
  EXPECT_TRUE(packed.Has<Disposing>());
}

TEST_F(TimerTest, ASkillKeepsAPauseHoweverMuchIsTakenOff) {
  const auto cooldowns = Norvec::Make<CooldownSystem>(world);
  const Entity skill = world.CreateEntity();
  skill.Set(Cooldown{5});
  skill.Get<Cooldown>().value.currentValue = -1;
  skill.Set(Cooling{});
  cooldowns->Run(0.4f);
  EXPECT_TRUE(skill.Has<Cooling>());
  cooldowns->Run(0.2f);
  EXPECT_FALSE(skill.Has<Cooling>());
}

TEST_F(TimerTest, AProjectileMayHitAgainWhenTheProtectionEnds) {
  const auto resets = Norvec::Make<ProjectileCollisionResetSystem>(world);
  const Entity shot = world.CreateEntity(), unit = world.CreateEntity(), other = world.CreateEntity();
  shot.Set(ProjectileCollision::Get(1, 0, 0.25f));
  for (const Entity hit : {unit, other}) shot.Get<ProjectileCollision>().collided.Add(hit);
  const Entity timer = world.CreateEntity(), orphan = world.CreateEntity();
  timer.Set(ProjectileCollisionReset{shot, unit});
  orphan.Set(ProjectileCollisionReset{{}, unit});
  resets->Run(1);
  EXPECT_EQ(shot.Get<ProjectileCollision>().collided.Count(), 2);
  for (const Entity ended : {timer, orphan}) ended.Set<Disposing>();
  resets->Run(1);
  EXPECT_TRUE(std::ranges::equal(shot.Get<ProjectileCollision>().collided.Members(), std::array{other}));
}

TEST_F(TimerTest, TheDyingAreNobodysTarget) {
  using Pull = Ecs::Markable<Target, Acceleration>;
  const auto targets = Norvec::Make<TargetResetSystem>(world);
  const auto pulls = Norvec::Make<AccelerationTargetResetSystem>(world);
  const Entity unit = world.CreateEntity(), living = world.CreateEntity();
  const Entity hunter = world.CreateEntity(), fickle = world.CreateEntity(), attack = world.CreateEntity();
  for (const Entity entity : {hunter, attack}) entity.Set(Target{unit});
  hunter.Set(Pull{Target{unit}});
  fickle.Set(Target{living});
  attack.Set(PayloadContainer{hunter});
  unit.Set<Dying>();
  targets->Run(1);
  pulls->Run(1);
  EXPECT_FALSE(hunter.Has<Target>() || hunter.Has<Pull>());
  EXPECT_TRUE(fickle.Has<Target>() && attack.Has<Target>());
}

}  // namespace
}  // namespace Systems
