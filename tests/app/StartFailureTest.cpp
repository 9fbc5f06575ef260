#include <gtest/gtest.h>

#include <fstream>
#include <future>

#include "Program.h"
#include "app/FailureScreen.h"
#include "app/Loader.h"
#include "data/Persistence.h"
#include "data/SceneLinks.h"
#include "engine/Log.h"
#include "engine/loop/Background.h"
#include "engine/scene/Content.h"
#include "platform/Services.h"
#include "save/RunSaving.h"
#include "save/SaveGameManager.h"
#include "ui/screens/UIScreenController.h"
#include "views/marks/HPBars.h"

// Whatever fails, the player reads what it is and can go on. Keys choose the first way, unless a test says otherwise.
namespace App {
namespace {

namespace fs = std::filesystem;
using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;
using Engine::Key;

struct StartFailure : testing::Test {
  ~StartFailure() override { Engine::Devices::reset(); }

  static std::string TextOf(const char* name) {
    auto* object = Engine::Scenes::findObject(name);
    return object ? object->GetComponent<Engine::Text>().GetText() : "";
  }
  // What the screen says, or nothing when it is closed.
  static std::string Shown() { return TextOf("what") + TextOf("why"); }
  static void Tap(Program& program, Key key) {
    Engine::Devices::press(key);
    program.Step(0.02f);
    Engine::Devices::release(key);
    program.Step(0.5f);
  }
  static bool IsInGame() { return Engine::Scenes::find("Game"); }
  static Global::UI::ScreenType CurrentScreen() {
    const auto* screens = Engine::Scenes::findComponent<::UI::UIScreenController>();
    return screens ? screens->GetCurrentScreen() : Global::UI::ScreenType::None;
  }

  Engine::LogCapture log;
};

TEST_F(StartFailure, BrokenFilesAreNamedAndReadAgain) {
  const fs::path folder = fs::temp_directory_path() / fmt::format("quib-broken-{}", getpid());
  fs::copy("content", folder, fs::copy_options::recursive);
  const struct {
    const char *file, *text, *mistake;
  } cases[] = {
      {"Settings/Units/Universal.json", "{ \"_blinkOnHit\": 3 }", "_blinkOnHit: true or false is expected"},
      {"Database/Shake.json", "{}", "Shake.json: a list of rows is expected"},
      {"Data/Languages/en-US.json", "[", "en-US.json"},
      {"UI/Screens/Settings.json", "{ \"Nonsense\": {} }", "UI/Screens/Settings.json"},
      {"Scenes/Game.json", "{ \"children\": [ { \"Nonsense\": {} } ] }", "Nonsense"},
  };
  for (const auto& one : cases) {
    std::ofstream(folder / one.file) << one.text;
    Engine::Content::setRoot(folder);
    Engine::Assets::forget();
    Program program;
    EXPECT_FALSE(IsInGame());
    EXPECT_NE(Shown().find(one.mistake), std::string::npos) << one.file << ": " << Shown();
    fs::copy_file(fs::path("content") / one.file, folder / one.file, fs::copy_options::overwrite_existing);
    Tap(program, one.file[0] == 'D' ? Key::PadA : Key::Enter);
    EXPECT_TRUE(IsInGame()) << one.file << ": " << Shown();
    EXPECT_TRUE(program.TryGetGame());
  }
  Engine::Content::setRoot("content");
  Engine::Assets::forget();
  fs::remove_all(folder);
}

// Once they have been read, files stay as they are: there is nothing to try again, and nothing to go on with.
TEST_F(StartFailure, ScreensThatFailAreNamedAndOnlyLeftToQuit) {
  const fs::path folder = fs::temp_directory_path() / fmt::format("quib-broken-{}", getpid());
  fs::copy("content", folder, fs::copy_options::recursive);
  for (const char* file : {"UI/Screens/CharacterChoice.json", "UI/Screens/MapChoice.json"}) {
    std::string text = Engine::Content::readFile(file);
    const std::string_view group = ", \"ToggleGroup\": {}";
    ASSERT_NE(text.find(group), std::string::npos) << file;
    std::ofstream(folder / file) << text.erase(text.find(group), group.size());
  }
  Engine::Content::setRoot(folder);
  Engine::Assets::forget();
  {
    Program program;
    EXPECT_FALSE(IsInGame());
    for (const char* screen : {"CharacterChoice", "MapChoice"})
      EXPECT_NE(Shown().find(fmt::format("UI/Screens/{0}.json: \"screens/{0}/panel/tabs\" has no ToggleGroup", screen)),
                std::string::npos)
          << Shown();
    EXPECT_FALSE(Engine::Scenes::findObject("try again") || Engine::Scenes::findObject("go on"));
    Tap(program, Key::Enter);
    EXPECT_TRUE(program.loop.IsQuitting());
  }
  Engine::Content::setRoot("content");
  Engine::Assets::forget();
  fs::remove_all(folder);
}

TEST_F(StartFailure, SlowContentIsWaitedFor) {
  Engine::Assets::forget();
  std::promise<void> disk;
  const std::shared_future<void> answer = disk.get_future().share();
  for (int i = 0; i < 8; ++i)
    Engine::Background::run([answer] { answer.wait(); }, [] {});  // more than there are threads
  Program program(Engine::Loop::Pace::Play);
  for (int second = 1; second <= 7; ++second) {
    program.loop.Step(1);
    EXPECT_EQ(TextOf("progress").empty(), second <= 5) << second;
  }
  EXPECT_FALSE(IsInGame());
  disk.set_value();
  for (int i = 0; i < 2000 && CurrentScreen() != Global::UI::ScreenType::MainMenu; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    program.loop.Step(0.02);
  }
  EXPECT_EQ(CurrentScreen(), Global::UI::ScreenType::MainMenu);
  EXPECT_EQ(Shown(), "");
}

// A service that never answers, refuses, or breaks off.
class BadServices final : public Platforms::LocalGameServices {
 public:
  enum Manner { Silent, Refusing, Breaking } manner;
  explicit BadServices(Manner of) : LocalGameServices(Engine::Application::dataFolder(), {}), manner(of) {}
  Engine::Task<std::optional<std::string>> SignIn() override {
    if (manner == Silent) co_await Engine::delay(1e6f);
    if (manner == Breaking) throw Engine::Error("The service does not answer");
    co_return std::nullopt;
  }
};

TEST_F(StartFailure, ThePlayerAgreesToPlaySignedOut) {
  for (const auto manner : {BadServices::Silent, BadServices::Refusing, BadServices::Breaking}) {
    Platforms::makeGameServices = [manner] { return std::make_shared<BadServices>(manner); };
    Program program;
    program.Step(16);
    EXPECT_TRUE(Shown().starts_with("You are not signed in to ")) << Shown();
    Tap(program, Key::Escape);
    EXPECT_TRUE(program.TryGetGame());
    EXPECT_TRUE(Managers::WorldManager::Get<Profile>(Worlds::ROOT).agreedToPlayWithoutUserAuth);
  }
  Platforms::makeGameServices = Platforms::makeLocalGameServices;
}

struct SilentBoard final : Platforms::LocalGameServices {
  bool isReachable = true;
  bool IsReachable() const override { return isReachable; }
  SilentBoard() : LocalGameServices(Engine::Application::dataFolder(), Platforms::achievementNames()) {}
  Engine::Task<std::optional<Scores>> LoadScores(std::string, Platforms::ScoresFrom, Platforms::ScoresOf, int,
                                                 bool) override {
    co_await Engine::delay(1e6f);
    co_return std::nullopt;
  }
};

TEST_F(StartFailure, ASilentLeaderboardCanBeLeft) {
  std::shared_ptr<SilentBoard> service;
  Platforms::makeGameServices = [&service] { return service = std::make_shared<SilentBoard>(); };
  Program program;
  for (const float seconds : {1.f, 16.f}) {
    Engine::Scenes::findComponent<::UI::UIScreenController>()->On(Global::UI::ScreenType::Leaderboard);
    program.Step(seconds);
    EXPECT_EQ(CurrentScreen(), Global::UI::ScreenType::Leaderboard);
    EXPECT_EQ(Engine::Scenes::findObject("loading") != nullptr, seconds < 15);  // it gives up after a while
    Tap(program, Key::Escape);
    EXPECT_NE(CurrentScreen(), Global::UI::ScreenType::Leaderboard);
  }
  service->isReachable = false;  // then it closes by itself
  Engine::Scenes::findComponent<::UI::UIScreenController>()->On(Global::UI::ScreenType::Leaderboard);
  program.Step(0.5f);
  EXPECT_NE(CurrentScreen(), Global::UI::ScreenType::Leaderboard);
  Platforms::makeGameServices = Platforms::makeLocalGameServices;
}

TEST_F(StartFailure, AFolderThatCannotBeWritten) {
  Program program(Engine::Loop::Pace::Driven);
  const fs::path folder = Engine::Application::dataFolder();
  Engine::Application::setDataFolder("/proc/nowhere");
  program.Step(0.5f);
  EXPECT_TRUE(Shown().starts_with("Your progress cannot be saved:/proc/nowhere: ")) << Shown();
  Engine::Application::setDataFolder(folder);
  Tap(program, Key::Enter);
  EXPECT_TRUE(program.TryGetGame());
}

TEST_F(StartFailure, AFileThatCannotBeReadForNow) {
  Program program(Engine::Loop::Pace::Driven);
  const fs::path file = Engine::Application::dataFolder() / "profile.bin";
  fs::create_symlink(file, file);  // as if it were somebody else's
  program.Step(0.5f);
  EXPECT_TRUE(Shown().starts_with("The game cannot start:") && Shown().find("profile.bin") != std::string::npos)
      << Shown();
  Tap(program, Key::Enter);
  EXPECT_FALSE(IsInGame());
  EXPECT_TRUE(is_symlink(file));
  fs::remove(file);
  Tap(program, Key::Enter);
  EXPECT_TRUE(program.TryGetGame());
}

// The disk has room again when the player closes the message.
TEST_F(StartFailure, TheProfileAndTheRunAreKeptEachOnItsOwn) {
  Program program;
  const fs::path folder = Engine::Application::dataFolder();
  for (const char* full : {"profile.bin", "savegame/savegame.bin"}) {
    fs::remove_all(folder);
    fs::create_directories(folder / fmt::format("{}.new", full));
    Engine::Scenes::findComponent<Loader>()->OnApplicationQuit();
    for (const char* file : {"profile.bin", "savegame/savegame.bin"})
      EXPECT_EQ(fs::exists(folder / file), std::string_view(file) != full) << file;
  }
}

TEST_F(StartFailure, ABoardThatHasLostTheScoreGetsItAgain) {
  Program program(Engine::Loop::Pace::Driven);
  const fs::path folder = Engine::Application::dataFolder();
  const Profile profile{.survivalPoints = 4000, .version = Save::applicationVersion(), .alwaysTrue = true};
  Platforms::Files::PCFileManager(folder).Write(folder / "profile.bin", Save::FileForm::Encrypted, Save::pack(profile));
  program.Step(5);
  EXPECT_EQ(Managers::WorldManager::Get<Profile>(Worlds::ROOT).survivalPosition, 1);
}

TEST_F(StartFailure, DamagedFilesAreToldOneAfterTheOther) {
  Program program(Engine::Loop::Pace::Driven);
  for (const char* name : {"settings.json", "profile.bin"})
    std::ofstream(Engine::Application::dataFolder() / name) << 1;
  program.Step(0.5f);
  for (const char* name : {"settings.json", "profile.bin"}) {
    EXPECT_TRUE(Shown().starts_with("A file was damaged") && Shown().ends_with(fmt::format("{}.unreadable", name)))
        << Shown();
    Tap(program, Key::Enter);
  }
  EXPECT_TRUE(program.TryGetGame());
}

struct RunFailure : StartFailure {
  RunFailure() { program.Step(1); }

  Entity GetPlayer() const {
    const auto players = program.GetGame().GetEntities().With<PlayerComponent, Position>().AsSet();
    return players->Count() == 1 ? players->GetEntities()[0] : Entity{};
  }
  // The screen says so, the run stands as it was, goes on with the key, and obeys.
  void ExpectToGoOn(std::string_view what, Key key) {
    EXPECT_TRUE(Shown().starts_with(what)) << Shown();
    ASSERT_TRUE(program.TryGetGame());
    ASSERT_TRUE(GetPlayer());
    const float time = program.GetGame().Get<TimeComponent>().time;
    program.Step(0.15f);
    Tap(program, key);
    EXPECT_TRUE(Shown().starts_with(what)) << "nobody can have read it yet";
    EXPECT_EQ(program.GetGame().Get<TimeComponent>().time, time);
    Tap(program, key);
    EXPECT_EQ(Shown(), "");
    const float x = GetPlayer().Get<Position>().value.x;
    const Key way = x > 0 ? Key::A : Key::D;
    Engine::Devices::press(way);
    program.Step(0.5f);
    Engine::Devices::release(way);
    EXPECT_GT(std::abs(GetPlayer().Get<Position>().value.x - x), 5) << what;
  }

  Program program;
};

TEST_F(RunFailure, TheOldRunGoesOn) {
  const auto name = program.GetGame().Get<LevelInfo>().levelName;
  program.Begin("nowhere");
  ExpectToGoOn("The level cannot begin:", Key::Enter);

  program.GetGame().Get<LevelInfo>().levelName = "nowhere";
  Save::saveRun(program.GetInput(), "run");
  program.GetGame().Get<LevelInfo>().levelName = name;
  program.GetInput().Publish(LoadGameMessage{"run"});
  program.Step(0.1f);
  Engine::Devices::connect({1, Engine::PadFamily::Xbox, "One"});
  ExpectToGoOn("The saved run cannot be restored:", Key::PadB);
  Engine::Devices::disconnect(1);

  const auto& saves = Managers::WorldManager::Get<Save::SaveGameManager>(Worlds::ROOT);
  std::ofstream(saves.GetPath("run")) << "rubbish";
  program.GetInput().Publish(LoadGameMessage{"run"});
  program.Step(0.1f);
  ExpectToGoOn("The saved run cannot be read:", Key::Escape);

  fs::remove_all(saves.GetPath("run").parent_path());
  std::ofstream(saves.GetPath("run").parent_path()) << "a file where a folder should be";
  Save::saveRun(program.GetInput(), "run");
  ExpectToGoOn("The run cannot be saved:", Key::Space);
}

TEST_F(RunFailure, WithoutAnOldRunTheMainMenuOpens) {
  program.GetInput().Publish(DestroySessionMessage{});
  program.Begin("nowhere");
  EXPECT_TRUE(Shown().starts_with("The level cannot begin:"));
  EXPECT_FALSE(program.TryGetGame());
  program.Step(0.5f);
  Tap(program, Key::Enter);
  EXPECT_EQ(Shown(), "");
  EXPECT_EQ(CurrentScreen(), Global::UI::ScreenType::MainMenu);
}

TEST_F(RunFailure, ARunThatFailsInEveryFrameAndStepCanBeLeft) {
  const Entity bar = program.GetGame().CreateEntity();
  bar.Set(HPBar{});  // without a pool to take its object from
  bar.Set(Owner{bar});
  bar.Set(Position{});
  const Entity lost = GetPlayer();  // looks for its target without a place of its own
  lost.Remove<PlayerComponent>();
  lost.Remove<Position>();
  lost.Set(Velocity{glm::vec2(1, 0)});
  lost.Set(RVOAgent{60.f, 8.f});
  lost.Set(MovementTarget::Unit(bar));
  program.Step(0.1f);
  program.Begin("2");
  program.Step(0.1f);
  EXPECT_EQ(program.GetGame().Get<LevelInfo>().levelName, "2");
}

}  // namespace
}  // namespace App
