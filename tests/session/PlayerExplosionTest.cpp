#include "session/PlayerExplosion.h"

#include <gtest/gtest.h>

#include "assets/Statuses.h"
#include "combat/TimerSystems.h"
#include "data/DamageExtensions.h"
#include "data/Drops.h"
#include "data/Messages.h"

namespace Systems {
namespace {

using namespace Data::Messages;

struct PlayerExplosionTest : testing::Test {
  PlayerExplosionTest() { world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>()); }
  World world;
  const Entity player = world.CreateEntity();
};

TEST_F(PlayerExplosionTest, SkillsAreReadyOneAfterTheOther) {
  std::vector<Entity> skills;
  for (const float cooldown : {0.3f, 7.f, 1.1f, 1.f, 1.f}) {
    const Entity skill = skills.emplace_back(world.CreateEntity());
    skill.Set(Skill{});
    skill.Set(Owner{player});
    skill.Set(Cooldown{cooldown});
  }
  skills[3].Set(Cooling{0.985f});  // ready in a moment, like those that are ready
  skills[4].Set(Cooling{0.5f});
  endExplosion(player);
  const auto cooldowns = Norvec::Make<CooldownSystem>(world);
  for (size_t step = 1; step <= 6; ++step) {
    cooldowns->Run(0.02f);
    for (size_t i = 0; i < skills.size(); ++i)
      EXPECT_EQ(skills[i].Has<Cooling>(), i == 4 || i >= step) << "skill " << i << " in step " << step;
  }
}

TEST_F(PlayerExplosionTest, ProtectionEndsWithAShield) {
  struct Console {};
  struct Status {};
  player.Set<IDamageBridge>(std::make_shared<DamageBridge>());
  AddHealBridge<Console>(player);
  AddHealBridge<Explosive>(player);
  AddHealBridge<Status>(player);
  player.Set(Ecs::Markable<float, Explosive>{1.5f});
  player.SetDisabled(DropCollector{10});
  float shield = 0;
  const auto subscription = world.Subscribe<CreateMessage<Fight::Statuses::Shield>>(
      [&](const auto& message) { shield += message.target == player ? message.time : 0; });

  endExplosion(player);
  EXPECT_EQ(shield, 1.5f);
  EXPECT_TRUE(player.IsEnabled<DropCollector>());
  RemoveDamageBridge<Status>(player);
  EXPECT_TRUE(HasDamageBridge<HealBridge>(player));
  RemoveDamageBridge<Console>(player);
  EXPECT_FALSE(HasDamageBridge<HealBridge>(player));
  EXPECT_TRUE(HasDamageBridge<DamageBridge>(player));
  endExplosion(player);
  EXPECT_EQ(shield, 1.5f) << "there was no second pickup";
}

}  // namespace
}  // namespace Systems
