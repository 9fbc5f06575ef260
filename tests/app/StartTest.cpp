#include <gtest/gtest.h>
#include <malloc.h>
#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#endif

#include "Program.h"
#include "assets/ContainerManager.h"
#include "core/RND.h"
#include "data/SceneLinks.h"
#include "engine/Log.h"
#include "engine/draw/FollowCamera.h"
#include "save/ProfileManager.h"
#include "save/RunSaving.h"
#include "save/SaveGameManager.h"
#include "screens/MainMenu/MainMenuScreen.h"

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
  static size_t HeapInUse() {
#ifdef __SANITIZE_ADDRESS__
    return __sanitizer_get_current_allocated_bytes();
#else
    return mallinfo2().uordblks;
#endif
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

  EXPECT_TRUE(game.Has<IDamageVisualizer>());

  const glm::vec2 start = player.Get<Position>().value;
  Engine::Devices::press(Engine::Key::D);
  program.Step(1);
  Engine::Devices::release(Engine::Key::D);
  const glm::vec2 way = player.Get<Position>().value - start;
  EXPECT_GT(way.x, 10);
  EXPECT_NEAR(way.y, 0, 1);

  program.Step(20);
  EXPECT_GT(CountUnits(game), 1) << "enemies come";
  EXPECT_GT(game.Get<GameStatistics>().killCountsByClass.Count(), 0) << "and fall";

  const auto& pools = Managers::WorldManager::Get<ISceneObjectPool>(Worlds::ROOT);
  const auto shots = pools.TryGetPool(DataAccess::AssetContainers::ContainerManager::Templates().BulletTemplate());
  EXPECT_TRUE(shots && shots->TryGetObject()) << "the first shots are made before they are fired";
}

TEST_F(StartTest, ProgressIsSafeOnceThePlayerLooksElsewhere) {
  Program program;
  const auto file = Engine::Application::dataFolder() / "profile.bin";
  std::filesystem::remove(file);
  program.loop.SetFocused(false);
  EXPECT_TRUE(exists(file));
}

TEST_F(StartTest, ARunWaitsUntilThePlayerComesBack) {
  using Global::UI::Command, Global::UI::ScreenType;
  Program program;
  program.Begin("2");
  const auto& saves = Managers::WorldManager::Get<Save::SaveGameManager>(Worlds::ROOT);
  const std::string& kept = Save::SaveGameManager::KEPT_RUN;
  const auto file = saves.GetPath(kept), copy = saves.GetPath("copy");
  EXPECT_FALSE(saves.HasSavedGame(kept));
  program.loop.SetFocused(false);
  ASSERT_TRUE(saves.HasSavedGame(kept));
  copy_file(file, copy);
  program.GetInput().Publish(DestroySessionMessage{});
  EXPECT_FALSE(saves.HasSavedGame(kept)) << "it has ended";
  Save::trySave(Save::getProfile());
  EXPECT_FALSE(exists(file)) << "and is gone once the profile is safe";

  // As if the program had been left in between.
  std::filesystem::rename(copy, file);
  program.GetInput().Publish(BackCommandMessage{ScreenType::None});
  program.GetInput().Publish(CommandMessage{Command::MainMenu});
  auto* menu = Engine::Scenes::findComponent<Screens::MainMenuScreen>();
  menu->Continue();
  program.Step(0.2f);
  ASSERT_TRUE(program.TryGetGame());
  EXPECT_EQ(program.GetGame().Get<LevelInfo>().levelName, "2");
  program.loop.SetFocused(true);
  program.loop.SetFocused(false);
  ASSERT_TRUE(saves.HasSavedGame(kept));
  program.Begin("1");
  EXPECT_FALSE(saves.HasSavedGame(kept)) << "another one has begun";
}

TEST_F(StartTest, AHardBlowShakesTheCamera) {
  Program program;
  const Entity player = PlayerOf(program.GetGame());
  const auto shakesAt = [&](float share) {
    auto& health = player.Get<Health>();
    health.current.Set(health.max * share);
    player.NotifyChanged<Health>();
    program.Step(0.05f);
    return Engine::CameraBrain::GetActive()->GetLive()->amplitudeGain > 0;
  };
  EXPECT_FALSE(shakesAt(0.6f));
  EXPECT_TRUE(shakesAt(0.05f));
  program.Step(0.5f);
  EXPECT_FALSE(shakesAt(1));
}

// Each round begins a run, replaces it, lets it stand and go on, saves and restores it, and ends it from below the
// systems that are at work. Nothing of one stays behind for the next.
TEST_F(StartTest, RunsComeAndGo) {
  // By then every level was there more than once, and the last one plays the same music.
  constexpr int ROUNDS = 50, WARM = 19;
  Program program;
  Norvec::World& input = program.GetInput();
  size_t memory = 0;
  for (int i = 0; i < ROUNDS; ++i) {
    for (int level : {i, i + 1}) {
      program.Begin(std::to_string(1 + level % 3));
      program.Step(0.1f);
      ASSERT_TRUE(PlayerOf(program.GetGame())) << i;
    }

    const float time = program.GetGame().Get<TimeComponent>().time;
    input.Publish(PauseMessage{});
    program.Step(0.1f);
    EXPECT_EQ(program.GetGame().Get<TimeComponent>().time, time);
    input.Publish(ResumeMessage{});
    program.Step(0.1f);
    EXPECT_GT(program.GetGame().Get<TimeComponent>().time, time);

    Save::saveRun(input, "run");
    const glm::vec2 position = PlayerOf(program.GetGame()).Get<Position>().value;
    const int units = CountUnits(program.GetGame());
    const RND random = program.GetGame().Get<RND>();
    input.Publish(LoadGameMessage{"run"});
    program.Step(0.1f);
    ASSERT_TRUE(PlayerOf(program.GetGame())) << i;
    EXPECT_EQ(PlayerOf(program.GetGame()).Get<Position>().value, position);
    EXPECT_EQ(CountUnits(program.GetGame()), units);
    EXPECT_EQ(program.GetGame().Get<RND>().random.inext, random.random.inext) << "chance goes on as it would have";

    Norvec::World& game = program.GetGame();
    game.Keep(game.SubscribeEntityDisposed([&](Entity) { input.Publish(DestroySessionMessage{}); }));
    game.CreateEntity().Set<Disposing>();
    program.Step(0.1f);
    ASSERT_FALSE(program.TryGetGame()) << i;
    if (i == WARM) memory = HeapInUse();
  }
  EXPECT_LT(HeapInUse(), memory + 200'000);
}

}  // namespace
}  // namespace App
