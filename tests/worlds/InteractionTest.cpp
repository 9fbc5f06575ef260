#include <gtest/gtest.h>

#include "data/CoreComponents.h"
#include "engine/Log.h"
#include "worlds/InteractionManager.h"

namespace Managers {
namespace {

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;

struct InteractionTest : testing::Test {
  InteractionTest() {
    world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
    manager = std::make_unique<InteractionManager>(world);
    released = world.Subscribe<WaitingFinishedMessage>([this](const auto& m) { freed.push_back(m.awaiter); });
    for (Entity e : {skill, other}) e.Set(Interactor{});
    for (Entity e : {payload, second}) e.SetDisabled(WaitingInteraction{AbortBehaviour::None});
  }
  bool IsFreed(Entity awaiter) {
    const bool found = std::count(freed.begin(), freed.end(), awaiter) == 1;
    freed.clear();
    return found && !awaiter.IsEnabled<WaitingInteraction>();
  }

  Norvec::World world;
  std::unique_ptr<InteractionManager> manager;
  std::vector<Entity> freed;
  Engine::Subscription released;
  Entity skill = world.CreateEntity(), other = world.CreateEntity();
  Entity payload = world.CreateEntity(), second = world.CreateEntity();
};

TEST_F(InteractionTest, ReleasesWhoWaitsForTheStep) {
  world.Publish(StartedMessage{skill});
  world.Publish(WaitingMessage{skill, payload, InteractionStep::Interacted});
  world.Publish(WaitingMessage{skill, second, InteractionStep::Finished});
  EXPECT_TRUE(freed.empty());
  world.Publish(TriggeredMessage{skill});
  EXPECT_TRUE(IsFreed(payload));
  world.Publish(WaitingMessage{skill, payload, InteractionStep::Interacted});
  EXPECT_TRUE(IsFreed(payload)) << "the step is behind already";
  world.Publish(FinishedMessage{skill});
  EXPECT_TRUE(IsFreed(second));
  EXPECT_FALSE(skill.Has<Interaction>());
}

TEST_F(InteractionTest, ReleasesAfterTheLastOfSeveral) {
  world.Publish(StartedMessage{skill});
  world.Publish(StartedMessage{other});
  world.Publish(WaitingMessage{skill, payload, InteractionStep::Finished});
  world.Publish(WaitingMessage{other, payload, InteractionStep::Finished});
  world.Publish(WaitingSameAsMessage{payload, second});
  world.Publish(FinishedMessage{skill});
  EXPECT_TRUE(freed.empty());
  world.Publish(FinishedMessage{other});
  EXPECT_EQ(freed.size(), 2u);
}

TEST_F(InteractionTest, AbortDisposesThoseWhoWantIt) {
  payload.SetDisabled(WaitingInteraction{AbortBehaviour::Dispose});
  world.Publish(StartedMessage{skill});
  world.Publish(WaitingMessage{skill, payload, InteractionStep::Finished});
  world.Publish(WaitingMessage{skill, second, InteractionStep::Finished});
  world.Publish(StartedMessage{skill});  // begins anew, which ends the first one
  EXPECT_TRUE(payload.Has<Disposing>());
  EXPECT_TRUE(IsFreed(second));
}

TEST_F(InteractionTest, CustomWaitsEndByMessageForTheAwaiter) {
  world.Publish(WaitingMessage{{}, payload, InteractionStep::Finished});
  world.Publish(TriggerForMessage{payload, true});
  EXPECT_TRUE(freed.empty());
  world.Publish(FinishForMessage{payload, true});
  EXPECT_TRUE(IsFreed(payload));
}

TEST_F(InteractionTest, TriggerWithoutStartIsReported) {
  Engine::LogCapture log;
  skill.Set(Interaction{77});
  world.Publish(TriggeredMessage{skill});
  EXPECT_EQ(log.lines.size(), 1u);
}

}  // namespace
}  // namespace Managers
