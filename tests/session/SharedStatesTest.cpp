#include "session/SharedStatesSystem.h"

#include <gtest/gtest.h>

#include "combat/damage/DeathSystem.h"

namespace Systems {
namespace {

struct SharedStatesTest : testing::Test {
  SharedStatesTest() {
    world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
    unit.Set(Health{10});
  }
  void Step() { system.Run(0.02f); }

  World world;
  SharedStatesSystem system{world};
  const Entity unit = world.CreateEntity(), blow = world.CreateEntity(), stun = world.CreateEntity();
};

TEST_F(SharedStatesTest, EndWhenTheLastHolderLetsGoOrHasGone) {
  for (const Entity holder : {blow, stun, stun}) hold<Busy>(unit, holder);
  hold<Stunned>(unit, stun);
  letGo<Busy>(unit, blow);
  Step();
  EXPECT_TRUE(unit.IsEnabled<Busy>() && isHeldBy<Busy>(unit, stun) && !isHeldBy<Busy>(unit, blow));
  stun.Dispose();
  Step();
  EXPECT_FALSE(unit.IsEnabled<Busy>() || unit.IsEnabled<Stunned>());
}

TEST_F(SharedStatesTest, EndWithTheLifeOfTheirUnit) {
  const auto hearing = world.Subscribe<Messages::DiedMessage>([this](auto&) { hold<Busy>(unit, unit); });
  forEachSharedState([this]<class State>() { hold<State>(unit, stun); });
  unit.Get<Health>().current.Set(0);
  Norvec::Make<DeathSystem>(world)->Run(0.02f);
  hold<Busy>(unit, blow);
  forEachSharedState([this]<class State>() { EXPECT_FALSE(unit.Has<State>() || unit.Has<Holders<State>>()); });
}

// As in files of older versions.
TEST_F(SharedStatesTest, ThatNobodyHoldsEndInARestoredRun) {
  const Entity flying = world.CreateEntity();
  unit.Set<Casting>();
  flying.Set<Controlled>();
  flying.Set(Acceleration{-50.f, 100.f});
  std::vector<Entity> stopped;
  const auto hearing =
      world.Subscribe<Messages::AbortedMessage>([&](const auto& message) { stopped.push_back(message.interactor); });
  Step();
  EXPECT_TRUE(unit.IsEnabled<Casting>());
  world.Set<Restoring>();
  SharedStatesSystem(world).Run(0.02f);
  EXPECT_FALSE(unit.IsEnabled<Casting>());
  EXPECT_EQ(stopped, std::vector{unit});
  EXPECT_TRUE(isHeldBy<Controlled>(flying, flying)) << "until it lands";
}

}  // namespace
}  // namespace Systems
