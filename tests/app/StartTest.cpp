#include <gtest/gtest.h>

#include "Program.h"
#include "data/SceneLinks.h"
#include "engine/Log.h"

namespace App {
namespace {

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;

struct StartTest : testing::Test {
  ~StartTest() override {
    for (const auto& entry : log.lines) EXPECT_LT(entry.level, Engine::LogLevel::Error) << entry.text;
  }

  static Entity PlayerOf(Norvec::World& game) {
    const auto players = game.GetEntities().With<PlayerComponent, Position>().AsSet();
    return players->Count() == 1 ? players->GetEntities()[0] : Entity{};
  }
  static int CountUnits(Norvec::World& game) { return game.GetEntities().With<UnitClass, Position>().AsSet()->Count(); }

  Engine::LogCapture log;
};

TEST_F(StartTest, LeadsIntoTheFirstLevel) {
  Program program;
  ASSERT_TRUE(program.TryGetGame());
  Norvec::World& game = program.GetGame();
  const Entity player = PlayerOf(game);
  ASSERT_TRUE(player);
  EXPECT_EQ(game.Get<LevelInfo>().levelName, "1");

  const glm::vec2 start = player.Get<Position>().value;
  Engine::Devices::press(Engine::Key::D);
  program.Step(1);
  Engine::Devices::release(Engine::Key::D);
  const glm::vec2 way = player.Get<Position>().value - start;
  EXPECT_GT(way.x, 10);
  EXPECT_NEAR(way.y, 0, 1);

  program.Step(20);
  EXPECT_GT(CountUnits(game), 5) << "enemies come";
}

TEST_F(StartTest, RunsComeAndGo) {
  Program program;
  for (int i = 0; i < 50; ++i) {
    program.Begin(std::to_string(1 + i % 3));
    program.Step(0.1f);
    ASSERT_TRUE(PlayerOf(program.GetGame())) << i;
    program.GetInput().Publish(PauseMessage{});
    program.GetInput().Publish(ResumeMessage{});
    if (i % 2) continue;
    // From inside of a step, where the systems that are running must not lose their world.
    const auto ending = program.loop.FixedStep.Subscribe([] {});
    program.GetInput().Publish(DestroySessionMessage{});
    program.Step(0.1f);
    ASSERT_FALSE(program.TryGetGame());
  }
}

}  // namespace
}  // namespace App
