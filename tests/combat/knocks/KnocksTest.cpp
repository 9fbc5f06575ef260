#include <gtest/gtest.h>

#include "../../movement/Field.h"
#include "combat/TimerSystems.h"
#include "combat/knocks/KnockSystems.h"
#include "data/EntityExtensions.h"
#include "worlds/InteractionManager.h"

namespace Systems {
namespace {

struct KnocksTest : testing::Test {
  KnocksTest() {
    world.Set(RND{});
    const auto add = [&]<class... S>(std::type_identity<S>...) { (field.systems.push_back(Make<S>(world)), ...); };
    add(std::type_identity<LifetimeSystem>(), std::type_identity<PushForceSystem>(),
        std::type_identity<KnockAroundSystem>(), std::type_identity<ApplyKnockbackSystem>());
    field.AddPlayer({-250, 20});  // behind a wall
  }

  Entity AddUnit(glm::vec2 place, float radius = 8, uint32_t moves = TargetType::GROUND) {
    const Entity unit = field.AddUnit(place, TargetType::ENEMY | moves, radius, 0);
    unit.Set(KnockbackReceiver{true});
    unit.SetDisabled<Busy>();
    unit.Set(LineOfSight{});
    return unit;
  }
  void AddKnocker(Entity owner, float speed) {
    const Entity knocker = world.CreateEntity();
    knocker.Set(Owner{owner});
    knocker.SetDisabled(Knockback{speed, -200, 1000});
    knocker.Set<Marker<KnockingAround>>();
  }
  Entity AddWave(glm::vec2 place, float radius, float damage) {
    const Entity wave = world.CreateEntity(), skill = world.CreateEntity();
    wave.Set(TargetType{TargetType::ENEMY});
    wave.Set(PushForce{damage, DamageType::Physical, 0.5f});
    wave.Set(CreatedBy{skill});
    wave.Set(Source{skill});
    wave.Set(Position::Of(place));
    wave.Set(Radius{radius});
    AddKnocker(wave, 1);
    return wave;
  }
  static glm::vec2 VelocityOf(Entity unit) { return unit.Get<Velocity>().value; }

  Field field{"Maps/Laboratory"};
  World& world = field.world;
  Managers::InteractionManager interactions{world};
};

TEST_F(KnocksTest, ShovesOfAStepAddUp) {
  const Entity unit = AddUnit({0, 0}), left = AddUnit({-20, 0}, 16), right = AddUnit({20, 0}, 16);
  const Entity flying = AddUnit({0, 8}, 8, TargetType::FLYING);
  for (const Entity source : {left, right}) AddKnocker(source, 50);
  const Shoves shoves(world);
  const auto apply = [&] {
    Make<KnockAroundSystem>(world)->Run(0.02f);
    Make<ApplyKnockbackSystem>(world)->Run(0.02f);
  };
  shoves.Add(unit, left);
  shoves.Add(unit, right);
  shoves.Add(flying, left);
  apply();
  EXPECT_FALSE(unit.Has<Controlled>() || flying.Has<Controlled>());
  shoves.Add(unit, left);
  shoves.Add(unit, left);
  apply();
  EXPECT_EQ(VelocityOf(unit), glm::vec2(100, 0));  // the larger one shoves harder
  EXPECT_TRUE(unit.Has<Controlled>() && unit.Has<Pushed>());

  // Who has begun to charge since then goes on.
  shoves.Add(right, left);
  right.Set(KnockbackReceiver{false});
  apply();
  EXPECT_FALSE(right.Has<Pushed>());
}

TEST_F(KnocksTest, AWavePushesEverybodyAndHurtsNowAndThen) {
  const Entity unit = AddUnit({10, 0});
  const auto blows = world.GetEntities().With<Damage, Target>().AsSet();
  field.Live(0.12f);  // until the crowd knows it
  const Entity wave = AddWave({0, 0}, 60, 5);
  field.Live(0.04f);
  EXPECT_GT(VelocityOf(unit).x, 0);
  EXPECT_EQ(blows->Count(), 1);
  unit.Set(KnockbackReceiver{false});
  field.Live(0.4f);
  EXPECT_EQ(blows->Count(), 1);
  field.Live(0.2f);
  EXPECT_EQ(blows->Count(), 2);
  wave.Set(CreatedBy{});  // as in a run that was saved after its skill had gone
  field.Live(0.5f);
  EXPECT_EQ(blows->Count(), 3);
}

TEST_F(KnocksTest, PushesOfAStepCarryFurther) {
  const Entity unit = AddUnit({0, 0});
  const auto push = [&](std::initializer_list<glm::vec2> ways) {
    for (const glm::vec2& way : ways) {
      const Entity knock = world.CreateEntity();
      knock.Set(Target{unit});
      knock.Set(Direction{way});
      knock.Set(Knockback{glm::length(way), -200, 1000});
    }
    Make<ApplyKnockbackSystem>(world)->Run(0.02f);
    return VelocityOf(unit);
  };
  EXPECT_EQ(push({{40, 0}, {30, 0}}), glm::vec2(50, 0));
  EXPECT_EQ(push({{30, 0}}), glm::vec2(30, 0));
  EXPECT_EQ(push({{40, 0}, {-30, 0}}), glm::vec2(10, 0));
}

TEST_F(KnocksTest, WhoeverIsThrownAgainstAWallIsStunned) {
  glm::vec2 wall;
  field.root.Get<IObstacleManager>().CheckLine({0, 300}, {-2000, 300}, TargetType::GROUND, wall);
  const Entity unit = AddUnit(wall + glm::vec2(50, 0)), knock = world.CreateEntity();
  knock.Set(Target{unit});
  knock.Set(Direction{{-1, 0}});
  knock.Set(Knockback{400, -200, 1000});
  field.Live(0.3f);
  EXPECT_FALSE(unit.Has<Controlled>());
  EXPECT_TRUE(unit.IsEnabled<Busy>());
}

}  // namespace
}  // namespace Systems
