#include <gtest/gtest.h>

#include "engine/loop/Clock.h"
#include "session/RunSystems.h"

namespace Systems {
namespace {

TEST(TimeTest, IsStillRightAfterFiveHours) {
  World world;
  world.Set(TimeComponent{.tracking = true});
  int seconds = 0;
  const auto counting = world.SubscribeWorldComponentChanged<TimeComponent>([&](auto&&...) { ++seconds; });
  const auto time = Norvec::Make<TimeSystem>(world);
  constexpr int HOURS = 5 * 3600;
  for (int step = 0; step < HOURS * 50; ++step) time->Run(Engine::Clock::fixedStep);
  EXPECT_NEAR(world.Get<TimeComponent>().time, HOURS, 0.01f);
  EXPECT_NEAR(seconds, HOURS, 1);
}

}  // namespace
}  // namespace Systems
