/*
 * Checks passive skills that fire on events instead of on their own: pickups, deaths and other
 * skills that have cooled down. A test publishes the event or changes the component, and Fired
 * then runs the system once and counts the attacks it has begun. What happens while the owner is
 * Busy must not be lost, so some events are answered only by a later run.
 */
#include "combat/skills/TriggeredSkills.h"

#include "Arena.h"

namespace Systems {
namespace {

struct TriggeredSkillTest : ArenaTest {
  // How often the system has fired since the last time.
  int Fired(ISystem& system) {
    // One run, then every container is counted and disposed of, so that the next call starts from
    // zero.
    system.Run(0.02f);
    const auto containers = All<PayloadContainer>();
    for (const Entity container : containers) container.Dispose();
    return static_cast<int>(containers.size());
  }
  // A passive skill that fires the petals of a flower.
  template <class T>
  Entity GivePassive(const T& trigger) {
    const Entity passive = world.CreateEntity();
    passive.Set(Owner{player});
    passive.Set(Database::Skill::Require("flower burst").GetId());
    passive.Set(TargetType{TargetType::ENEMY});
    passive.Set(trigger);
    return passive;
  }
};

TEST_F(TriggeredSkillTest, AnswersToPickups) {
  const auto system = Norvec::Make<OnDropCollectedSkillSystem>(world);
  const Entity passive = Give(player, "pickup_flower");
  const auto collect = [&](PickupType type) { world.Publish(DropCollectedMessage{player, type}); };
  collect(PickupType::Coins);
  EXPECT_EQ(Fired(*system), 0);
  collect(PickupType::Flower);
  EXPECT_EQ(Fired(*system), 1);
  // A pickup is used up by the attack it caused.
  EXPECT_EQ(Fired(*system), 0);
  // What was collected meanwhile waits for free hands.
  player.Enable<Busy>();
  collect(PickupType::Flower);
  EXPECT_EQ(Fired(*system), 0);
  player.Disable<Busy>();
  EXPECT_EQ(Fired(*system), 1);
  // Back from the stash, it has no second skill.
  passive.Set<Stashed>();
  collect(PickupType::Flower);
  EXPECT_EQ(Fired(*system), 0);
  passive.Remove<Stashed>();
  // One attack and not two: the pickup made while the card was stashed adds nothing.
  collect(PickupType::Flower);
  EXPECT_EQ(Fired(*system), 1);
}

TEST_F(TriggeredSkillTest, CountsTheDead) {
  const auto system = Norvec::Make<OnKillCounterSkillSystem>(world);
  GivePassive(KillCounter{3, 0});
  const Entity enemy = field.AddEnemy({50, 0});
  // Only the message is sent and the unit stays as it is, so one enemy can die many times.
  const auto kill = [&](Entity unit) {
    world.Publish(DiedMessage{unit});
    return Fired(*system);
  };
  // The player's death must not count, or it would be the third and fire. The sum is 0 only if
  // each call gives 0, so the order in which the calls are evaluated does not matter.
  EXPECT_EQ(kill(enemy) + kill(enemy) + kill(player), 0);
  EXPECT_EQ(kill(enemy), 1);
  EXPECT_EQ(kill(enemy) + kill(enemy), 0);
  player.Enable<Busy>();
  EXPECT_EQ(kill(enemy), 0);
  player.Disable<Busy>();
  EXPECT_EQ(kill(enemy), 1);  // the fourth one counts too
}

TEST_F(TriggeredSkillTest, CountsSkillsThatHaveCooledDown) {
  const auto system = Norvec::Make<OnSkillActivationSkillSystem>(world);
  const Entity passive = GivePassive(SkillActivationTrigger{2, 0});
  passive.Set(TriggeredBy<SkillType>{SkillType::Shot | SkillType::Fire});
  const Entity pebble = Give(player, "pebble"), claw = Give(player, "claw");
  const auto activate = [&](Entity skill) {
    skill.Set<Cooling>();
    skill.Remove<Cooling>();
    return Fired(*system);
  };
  // Give takes Cooling off the new skills, which may count as cooling down. This run and the reset
  // of the amount give the test a clean start.
  Fired(*system);
  passive.Get<SkillActivationTrigger>().currentAmount.Set(0);
  // The claw matches neither Shot nor Fire, so the count stands at 1 of 2 and the next pebble
  // completes it.
  EXPECT_EQ(activate(pebble) + activate(claw), 0);
  EXPECT_EQ(activate(pebble), 1);
}

}  // namespace
}  // namespace Systems
