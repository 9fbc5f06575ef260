// Whoever is taken out of a run leaves nothing behind, whatever he was about to do.

#include <gtest/gtest.h>

#include "Program.h"
#include "data/Skills.h"
#include "data/Spawning.h"
#include "database/Tables.h"

namespace App {
namespace {

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;

// Spawns units into a running game, disposes of them or of their skill while they are stunned or
// preparing, and checks what remains. The constructor keeps the player busy and clears the field,
// so that a changed count comes from the called unit. ExpectNothingLeft ties the helpers together:
// Call spawns a unit, a callback brings it into the wanted state, Remove disposes of it, and
// CountWhatFights has to return to its earlier value.
struct LeavingTest : testing::Test {
  LeavingTest() {  // alone with a silent player
    const auto players = world.GetEntities().With<PlayerComponent>().AsSet();
    players->GetEntities()[0].Set<Busy>();
    // Rule sets with a WinCondition stay enabled. The loop walks over a copy, so it doesn't matter
    // what the new tag does to the set.
    const auto waves = world.GetEntities().With<RuleSet>().Without<WinCondition>().AsSet();
    for (const Entity wave : copyOf(waves->GetEntities())) wave.Set<Disabled>();
    const auto enemies = world.GetEntities().With<RVOAgent>().Without<PlayerComponent>().AsSet();
    for (const Entity enemy : copyOf(enemies->GetEntities())) enemy.Set<Disposing>();
    program.Step(0.1f);
  }
  Entity Call(std::string_view row) {
    Entity unit;
    const auto spawned = world.Subscribe<UnitSpawnedMessage>([&](const auto& message) { unit = message.entity; });
    world.Publish(UnitSpawningMessage{.position = {120, 20},
                                      .id = Database::Unit::Require(row).GetId(),
                                      .targetType = {TargetType::ENEMY},
                                      .immediate = true});
    program.Step(0.1f);
    return unit;
  }
  int CountWhatFights() const {
    int count = 0;
    world.ForEachEntity([&](Entity entity) {
      // The chain yields 0 or 1, so an entity with several of these components still counts once.
      count += entity.Has<Interaction>() || entity.Has<InteractionStep>() || entity.Has<WaitingInteraction>() ||
               entity.Has<PayloadContainer>() || entity.Has<Payload>() || entity.Has<Instant>();
    });
    return count;
  }
  void Remove(Entity unit) {
    unit.Set<Disposing>();
    program.Step(0.6f);  // warnings fade out
  }
  template <class Hold>
  void ExpectNothingLeft(std::string_view row, Hold&& hold) {
    Remove(Call(row));  // brings the sounds of his class, which stay
    const int before = CountWhatFights();
    const Entity unit = Call(row);
    hold(unit);
    // Without this, a callback that brought nothing about would let the comparison below pass for
    // no reason.
    EXPECT_GT(CountWhatFights(), before);
    Remove(unit);
    EXPECT_EQ(CountWhatFights(), before) << row;
  }

  Program program;
  Norvec::World& world = program.GetGame();
};

TEST_F(LeavingTest, TakesStunsAndPreparationsAlong) {
  ExpectNothingLeft("Zombie", [](Entity unit) {  // thrown against a wall
    unit.Set(Velocity{glm::vec2(-100, 0)});
    unit.Set(Acceleration{-50.f, 100.f});
    unit.Set<WallHit>();
    unit.Set<Controlled>();
    unit.Remove<Controlled>();
    // No step runs in between, so Busy has to come as a direct reaction to the calls above.
    EXPECT_TRUE(unit.IsEnabled<Busy>());
  });
  const auto preparing = world.GetEntities().With<Preparing>().AsSet();
  ExpectNothingLeft("BurningMage", [&](Entity) {
    for (int i = 0; i < 1000 && preparing->Count() == 0; ++i) program.loop.Step();
    EXPECT_EQ(preparing->Count(), 1);
  });
}

// Only the skill goes: its attack stays, and strikes without a clip.
TEST_F(LeavingTest, OfASkillThatWasPreparedFreesItsUnit) {
  const Entity unit = Call("BurningMage");
  const auto preparing = world.GetEntities().With<Preparing>().AsSet();
  for (int i = 0; i < 1000 && preparing->Count() == 0; ++i) program.loop.Step();
  // Were either missing here, the last check would hold although nothing had been freed.
  ASSERT_TRUE(unit.IsEnabled<Busy>() && unit.IsEnabled<Casting>());
  const auto skills = world.GetEntities().With<Skill, Instant>().AsMultiMap<Owner>();
  for (const Entity skill : copyOf((*skills)[{unit}])) skill.Set<Disposing>();
  for (int i = 0; i < 200 && preparing->Count() > 0; ++i) program.loop.Step();
  program.Step(0.1f);
  EXPECT_FALSE(unit.IsEnabled<Busy>() || unit.IsEnabled<Casting>());
}

}  // namespace
}  // namespace App
