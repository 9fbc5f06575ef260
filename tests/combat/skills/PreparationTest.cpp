/*
 * Checks the time between a unit's decision to attack and its blow, when a warning is shown and
 * the unit stands still. Prepare builds the state that the preparation systems work on, and the
 * tests then advance them in steps of 0.02 seconds. A preparation ends either with
 * AttackStartedMessage or, when its container is marked Disposing, without a blow; in both cases
 * the warning must go and the unit must get its velocity back.
 */
#include "combat/skills/PreparationSystems.h"

#include "Arena.h"

namespace Systems {
namespace {

// Remembers the last call. It starts as shown, so a false can only come from the system.
struct Picture final : Engine::Component, IRenderable {
  void SetRenderersEnabled(bool enabled) override { isShown = enabled; }
  bool isShown = true;
};

struct PreparationTest : ArenaTest {
  PreparationTest() {
    // Both flags are present but disabled, so that Prepare can enable them.
    unit.SetDisabled<Busy>();
    unit.SetDisabled<Casting>();
    unit.Get<Velocity>().value.Set({3, 4});
  }
  // As the unit's view does when its attack has to be prepared.
  void Prepare(const char* name, float seconds, PreparationType type) {
    // Tests put the Position or Direction on the container before they call this. Skill and
    // container stay in the fixture, where a test can stop the preparation or look at its end.
    skill = Give(unit, name);
    skill.Enable<InProgressSkill>();
    container.Set(PayloadContainer{skill});
    container.Set(Source{unit});
    container.Set(Preparing{false, seconds, glm::vec2(0)});
    container.Set(type);
    unit.Enable<Busy>();
    unit.Enable<Casting>();
  }

  // These live as long as the fixture, unlike the systems of Run, because several checks expect a
  // reaction to a changed component without another step.
  std::unique_ptr<ISystem> effects = Norvec::Make<EffectPreparationSystem>(world);
  std::unique_ptr<ISystem> rays = Norvec::Make<RayPreparationSystem>(world);
  const Entity unit = field.AddEnemy({100, 0});
  Entity skill;
  Entity container = world.CreateEntity();
};

TEST_F(PreparationTest, WarnsUntilTheUnitStrikes) {
  int strikes = 0;
  const auto watch = world.Subscribe<AttackStartedMessage>([&](const auto& message) {
    EXPECT_EQ(message.source, unit);
    ++strikes;
  });
  container.Set(Position::Of({30, 40}));
  Prepare("burn ground", 0.05f, PreparationType::Effect);
  // The unit halts as soon as it is prepared, before any step has run.
  EXPECT_EQ(unit.Get<Velocity>().value.Get(), glm::vec2(0));
  effects->Run(0.02f);
  const Entity warning = The<EffectCreator>();
  EXPECT_EQ(warning.Get<Position>().value, glm::vec2(30, 40));
  effects->Run(0.02f);
  EXPECT_EQ(strikes, 0);
  // 0.04 seconds are still short of 0.05; the third step makes it 0.06 and the unit strikes.
  effects->Run(0.02f);
  EXPECT_EQ(strikes, 1);
  EXPECT_TRUE(warning.Has<Disposing>() && !skill.IsEnabled<InProgressSkill>() && !container.Has<Preparing>());
  unit.Disable<Casting>();  // the blow has landed
  EXPECT_EQ(unit.Get<Velocity>().value.Get(), glm::vec2(3, 4));
}

TEST_F(PreparationTest, TwoAtOnceHaltTheUnitOnce) {
  for (const float seconds : {0.03f, 0.05f}) {
    container = world.CreateEntity();
    container.Set(Position::Of({30, 40}));
    Prepare("burn ground", seconds, PreparationType::Effect);
  }
  // Four steps make 0.08 seconds, enough for both. If the second preparation took the halted
  // unit's zero for its own speed, the unit would never move again.
  for (int i = 0; i < 4; ++i) effects->Run(0.02f);
  unit.Disable<Casting>();
  EXPECT_EQ(unit.Get<Velocity>().value.Get(), glm::vec2(3, 4));
}

TEST_F(PreparationTest, CanBeStopped) {
  int aborts = 0;
  const auto watch = world.Subscribe<AbortedMessage>([&](const auto&) { ++aborts; });
  container.Set(Direction{{0, 1}});
  Prepare("ostrich run", 1, PreparationType::Ray);
  rays->Run(0.02f);
  const Entity ray = The<Projectile>();
  // The unit's place (100, 0) plus 800 along the direction (0, 1).
  EXPECT_EQ(ray.Get<Position>().value, glm::vec2(100, 800));
  container.Set<Disposing>();
  EXPECT_EQ(aborts, 1);
  EXPECT_TRUE(ray.Has<Disposing>() && !skill.IsEnabled<InProgressSkill>());
  EXPECT_TRUE(!unit.IsEnabled<Busy>() && !unit.IsEnabled<Casting>());
  EXPECT_EQ(unit.Get<Velocity>().value.Get(), glm::vec2(3, 4));
}

TEST_F(PreparationTest, CanBeStoppedWhileTheArmSwings) {
  container.Set(Position::Of({30, 40}));
  Prepare("burn ground", 0.03f, PreparationType::Effect);
  effects->Run(0.02f);
  const Entity warning = The<EffectCreator>();
  effects->Run(0.02f);
  // The blow has marked the warning already. With the mark taken off, the last check passes only
  // if stopping sets it anew.
  warning.Remove<Disposing>();  // its view plays the clip of the blow
  container.Set(WaitingInteraction{});
  container.Set<Disposing>();
  EXPECT_TRUE(warning.Has<Disposing>());
}

TEST_F(PreparationTest, HidesItsWarningWhenStoppedInTheStepOfTheBlow) {
  Picture picture;
  container.Set(Position::Of({30, 40}));
  Prepare("burn ground", 0.03f, PreparationType::Effect);
  effects->Run(0.02f);
  The<EffectCreator>().Set<IRenderable>(&picture);
  effects->Run(0.02f);
  // The blow alone leaves the picture visible. The warning keeps its Disposing here, so stopping
  // has to switch off the renderers as well.
  EXPECT_TRUE(picture.isShown);
  container.Set(WaitingInteraction{});
  container.Set<Disposing>();
  EXPECT_FALSE(picture.isShown);
}

TEST_F(PreparationTest, TheDyingNeitherWarnNorStrike) {
  const auto watch = world.Subscribe<AttackStartedMessage>([](const auto&) { ADD_FAILURE(); });
  container.Set(Position::Of({30, 40}));
  Prepare("burn ground", 0.05f, PreparationType::Effect);
  effects->Run(0.02f);
  const Entity warning = The<EffectCreator>();
  unit.Set<Dying>();
  // Together with the first step this makes 0.1 seconds, twice the preparation time, so a blow
  // would have come by now.
  for (int i = 0; i < 4; ++i) effects->Run(0.02f);
  EXPECT_TRUE(warning.Has<Disposing>());
}

}  // namespace
}  // namespace Systems
