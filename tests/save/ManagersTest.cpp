/*
 * Runs the managers of settings, profile and saved runs against real files in a test folder,
 * across several starts of the program. Start throws away the root world with its managers and
 * builds a new one, while the folder stays, so a test sees what a later start makes of the files.
 * Ordinary saving waits for the loop, which the tests step by hand; Save(true) writes at once.
 * Failures reach the player as messages, collected in told, and the log is captured where a test
 * counts its lines. Tests on profiles also need the content database.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "TestFolder.h"
#include "core/Localization.h"
#include "data/Catalogue.h"
#include "database/Database.h"
#include "engine/device/Screen.h"
#include "save/ProfileManager.h"
#include "save/SaveGameManager.h"
#include "save/SaveLoadInputState.h"
#include "save/SettingsManager.h"
#include "save/Upgrades.h"
#include "worlds/WorldManager.h"

namespace Save {
namespace {
using Managers::WorldManager;

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;
using Engine::RowId;
using Platforms::Files::PCFileManager;

class Localization final : public Core::ILocalizationProvider {
 public:
  const std::string* TryGet(std::string_view) const override { return nullptr; }
  // The exchange gives the previous language, so the result is true just when the language has
  // changed.
  bool SetLanguage(std::string_view locale) override { return std::exchange(_language, locale) != locale; }
  const std::string& CurrentLanguage() const override { return _language; }
  bool IsAsian() const override { return false; }

 private:
  std::string _language;
};

class Platform final : public IPlatform {
 public:
  PlatformType Type() const override { return PlatformType::NoPlatform; }
  std::string Name() const override { return {}; }
  bool IsInitialized() const override { return true; }
  // Reports German at every start: the locale goes out through the parameter, the platform's own
  // name for it is returned.
  std::string GetPlatformLanguage(std::string& locale) const override {
    locale = "de-DE";
    return "german";
  }
};

class Slot final : public WorldManager {
 public:
  // Create is called when the object is already a Slot, so a virtual call from it reaches the
  // empty ConstructSingletons below and the world stays bare.
  explicit Slot(int slot) : WorldManager(slot) { Create(nullptr); }
  void ConstructSingletons() override {}
};

class ManagersTest : public testing::Test {
 protected:
  ManagersTest() {
    Start();
    // The input world exists once per test and keeps this subscription throughout. The root world
    // is rebuilt by Start and has to be subscribed to again there.
    input.GetWorld()->Keep(
        input.GetWorld()->Subscribe<FailureMessage>([this](const auto& message) { told.push_back(message.what); }));
  }

  // The program's next start, with the same files.
  void Start() {
    // The managers were built on the root world, so they go before it is replaced.
    settings.reset();
    profile.reset();
    root = std::make_unique<World>();
    root->Set<IFileManager>(std::make_shared<PCFileManager>(folder.path));
    root->Set<Core::ILocalizationProvider>(std::make_shared<Localization>());
    root->Keep(root->Subscribe<FailureMessage>([this](const auto& message) { told.push_back(message.what); }));
  }
  void StartSettings(const std::vector<std::string>& arguments = {}) {
    Start();
    settings = std::make_shared<SettingsManager>(*root, arguments);
  }
  // Start destroys the world that holds the profile, so a reference from an earlier call must not
  // be used after the next one.
  Profile& StartProfile() {
    Start();
    profile = std::make_shared<ProfileManager>(*root);
    return root->Get<Profile>();
  }
  // What was to be written is on the disk afterwards.
  void EndFrame() {
    loop.Step();
    loop.Step();
  }
  std::string Read(const char* name) const {
    std::ifstream file(folder.path / name, std::ios::binary);
    return {std::istreambuf_iterator(file), {}};
  }
  void Write(const char* name, std::string_view text) const {
    std::ofstream(folder.path / name, std::ios::binary) << text;
  }
  bool Exists(const char* name) const { return std::filesystem::exists(folder.path / name); }

  // Members are destroyed from the last to the first: the managers go before their world, both
  // worlds before told, which their subscriptions write to, and the folder and the loop go last.
  Engine::Loop loop{Engine::Loop::Pace::Driven};
  TestFolder folder;
  std::vector<std::string> told;  // to the player
  Slot input{Global::Worlds::INPUT};
  std::unique_ptr<World> root;
  std::shared_ptr<SettingsManager> settings;
  std::shared_ptr<ProfileManager> profile;
};

TEST_F(ManagersTest, SettingsAreWrittenAtTheEndOfTheFrame) {
  StartSettings();
  EXPECT_FALSE(Exists("settings.json"));
  EndFrame();
  EXPECT_TRUE(Read("settings.json").starts_with("\xEF\xBB\xBF{\"FullScreen\":true,\"MusicVolume\":0.2,"));
  // MaxFPS holds whole numbers, so 59.9 is cut to 59, not rounded to 60.
  settings->Set("MaxFPS", 59.9f);
  // Setting an unknown name is ignored, whereas asking for one throws, as does a value of the
  // wrong type.
  settings->Set("nonsense", true);
  EXPECT_EQ(std::get<float>(settings->Get("MaxFPS")), 59.f);
  EXPECT_EQ(std::get<float>(settings->GetDefault("MaxFPS")), 0.f);
  EXPECT_THROW(settings->Get("nonsense"), Engine::ArgumentError);
  EXPECT_THROW(settings->Set("MaxFPS", true), Engine::ArgumentError);
  root->Get<Settings>().Set<&Settings::Tutorial>(false);
  EndFrame();
  // The second start reads 59 from the file, which the argument -maxfps leaves alone, and makes
  // the backup on the way.
  StartSettings({"-azerty", "-maxfps"});
  EXPECT_EQ(root->Get<Settings>().MaxFPS, 59.f);
  EXPECT_FALSE(root->Get<Settings>().Tutorial);
  EXPECT_TRUE(root->Get<Settings>().azerty);
  EXPECT_TRUE(Exists("settings.json.backup"));
}

TEST_F(ManagersTest, WhatCannotBeWrittenIsTriedAgain) {
  const Engine::LogCapture log;
  // A folder under this name blocks the file that is written before it becomes settings.json, so
  // saving fails until the folder is removed.
  const auto obstacle = folder.path / "settings.json.new";
  std::filesystem::create_directory(obstacle);
  StartSettings();
  EndFrame();
  EXPECT_EQ(log.lines.size(), 1u);
  // A direct save reports its failure to the caller, unlike the one at the end of the frame, which
  // just logs it.
  EXPECT_ANY_THROW(settings->Save(true));
  for (int i = 0; i < 610; ++i) loop.Step();
  EXPECT_EQ(log.lines.size(), 3u);
  // The player hears of it once, however many attempts fail.
  EXPECT_EQ(told, std::vector<std::string>{"Failure.NotSaving"});
  std::filesystem::remove(obstacle);
  // Nobody asks for another save here: the one still outstanding has to succeed by itself.
  for (int i = 0; i < 610; ++i) loop.Step();
  EXPECT_TRUE(Exists("settings.json"));
  EXPECT_EQ(log.lines.size(), 3u);
}

TEST_F(ManagersTest, SettingsTakeEffectThroughMessages) {
  StartSettings();
  std::vector<std::string> heard;
  const auto volume = root->Subscribe<ChangeMusicVolumeMessage>(
      [&](const auto& message) { heard.push_back(fmt::format("music {}", message.volume)); });
  const auto axis = root->Subscribe<InvertAxisMessage>(
      [&](const auto& message) { heard.push_back(fmt::format("axes {} {}", message.xAxis, message.yAxis)); });
  const auto language = root->Subscribe<SetLanguage>([&](const auto& message) { heard.push_back(message.language); });
  settings->Apply("MusicVolume", 0.5f);
  // The message carries both axes, so the second call must remember what the first applied: true
  // and false, then true and true.
  settings->Apply("InvertX", true);
  settings->Apply("InvertY", true);                   // beside the first, which isn't kept either
  settings->Apply("Language", std::string("en-US"));  // no change
  settings->Apply("Language", std::string("fr-FR"));
  settings->Apply("nonsense", true);
  EXPECT_EQ(heard, (std::vector<std::string>{"music 0.5", "axes true false", "axes true true", "fr-FR"}));
}

// At the first start the platform's language is news and wins. The player then picks French, and
// at the second start the platform still reports the same German, so the choice stays.
TEST_F(ManagersTest, PlatformLanguageWinsOnlyWhenItChanges) {
  for (const char* expected : {"de-DE", "fr-FR"}) {
    Start();
    // The platform must be in the world before the manager is built, which StartSettings would do
    // too early.
    root->Set<IPlatform>(std::make_shared<Platform>());
    settings = std::make_shared<SettingsManager>(*root, std::span<const std::string>());
    EXPECT_EQ(root->Get<Settings>().Language, expected);
    root->Get<Settings>().Set<&Settings::Language>(std::string("fr-FR"));
    EndFrame();
  }
}

TEST_F(ManagersTest, DamagedRecordsAreSetAsideAndTheCopyTakesOver) {
  StartSettings();
  settings->Set("XPCounter", true);
  EndFrame();
  StartSettings();  // makes the copy
  const Engine::LogCapture log;
  // Cut off in the middle, as after an interrupted write. The damaged text is set aside under
  // another name and the settings come from the copy.
  Write("settings.json", "{\"FullScreen\":");
  StartSettings();
  EXPECT_TRUE(root->Get<Settings>().XPCounter);
  EXPECT_EQ(Read("settings.json.unreadable"), "{\"FullScreen\":");
  EXPECT_EQ(log.lines.size(), 1u);
  EXPECT_EQ(told, std::vector<std::string>{"Failure.FileReplaced"});

  // One bad value doesn't spoil the record: the volume and the window size fall back to their
  // defaults and XPCounter is kept.
  Write("settings.json", R"({"XPCounter":true,"MusicVolume":7,"WindowSize":[1,-1],"Novelty":1,)"
                         R"("version":"9.0.0","alwaysTrue":true})");
  StartSettings();
  EXPECT_TRUE(root->Get<Settings>().XPCounter);
  EXPECT_EQ(root->Get<Settings>().MusicVolume, Settings().MusicVolume);
  EXPECT_EQ(root->Get<Settings>().WindowSize, Settings().WindowSize);
  EndFrame();
  // Saving drops the name this program doesn't know, so the file of the newer version is first
  // kept whole under its version number.
  EXPECT_EQ(Read("settings.json").find("Novelty"), std::string::npos);
  EXPECT_NE(Read("settings.json.9.0.0").find("Novelty"), std::string::npos);

  // Without a valid mark or version a record doesn't count.
  Write("settings.json", "{\"XPCounter\":true}");
  Write("settings.json.backup", "[]");
  StartSettings();
  EXPECT_FALSE(root->Get<Settings>().XPCounter);
  EXPECT_FALSE(Exists("settings.json"));
  EXPECT_TRUE(Exists("settings.json.unreadable2") && Exists("settings.json.backup.unreadable"));
  EndFrame();
  EXPECT_TRUE(Exists("settings.json"));
}

// A link to itself stands for a file whose owner is somebody else: that doesn't keep out whoever may read everything.
TEST_F(ManagersTest, WhatCannotBeReadForNowStaysAsItIs) {
  StartSettings();
  settings->Set("XPCounter", true);
  EndFrame();
  StartSettings();  // makes the copy
  const auto file = folder.path / "settings.json", copy = folder.path / "settings.json.backup";
  const Engine::LogCapture log;
  // The copy is read just when the main file is damaged, so the second round damages that one too.
  for (const auto& blocked : {file, copy}) {
    std::filesystem::rename(blocked, folder.path / "elsewhere");
    // Opening a link to itself fails although something is there. Moving the real file elsewhere
    // first allows it to be put back below.
    std::filesystem::create_symlink(blocked, blocked);
    if (blocked == copy) Write("settings.json", "damaged");
    // Starting with defaults would sooner or later overwrite settings that are intact, so the
    // start fails and neither file is renamed.
    EXPECT_THROW(StartSettings(), Platforms::Files::FileAccessError);
    EXPECT_TRUE(is_symlink(blocked));
    EXPECT_FALSE(Exists("settings.json.unreadable"));
    std::filesystem::remove(blocked);
    std::filesystem::rename(folder.path / "elsewhere", blocked);
    StartSettings();
    EXPECT_TRUE(root->Get<Settings>().XPCounter);
  }
  // The first round lost nothing. In the second the damaged main file was replaced by the copy,
  // and that is the one message.
  EXPECT_EQ(told, std::vector<std::string>{"Failure.FileReplaced"});
}

class ProfileTest : public ManagersTest {
 protected:
  static void SetUpTestSuite() {
    Database::Load("content/Database");
    Database::InitUnmanagedParameters();
  }
  // The skills that rewards above the start have granted.
  static int CountGranted(const Profile& record) {
    int count = 0;
    for (const auto& [reward, skills] : record.unlockedSkillsByReward) count += skills.Count();
    return count;
  }
};

TEST_F(ProfileTest, BeginsWithTheDefaultSkills) {
  Profile& record = StartProfile();
  EXPECT_EQ(static_cast<size_t>(record.unlockedSkills.Count()), Database::Reward::GetDefaultSkills().size());
  EXPECT_EQ(record.allSkills.size(), Database::Reward::GetAllSkills().size());
  EXPECT_EQ(static_cast<size_t>(record.newUnlockedSkills.Count()), record.allSkills.size());
  EXPECT_FALSE(record.newUnlockedMetaSkills.IsEmpty());
  EXPECT_TRUE(record.unlockedSkillsByReward.IsEmpty());
}

TEST_F(ProfileTest, RewardsKeepWhatTheyHaveGranted) {
  Profile& rising = StartProfile();
  for (const int points : {80, 7'000, 47'500}) {  // all three draw from the same skills
    // A copy, since granting changes the map it is compared with.
    const auto before = rising.unlockedSkillsByReward;
    rising.rewardsPoints.Set(points);
    grantRewards(rising);
    for (const auto& [reward, skills] : before) EXPECT_EQ(rising.unlockedSkillsByReward.Get(reward), skills) << points;
    // The sum holds only if no two rewards grant the same skill and none grants a default one.
    EXPECT_EQ(rising.unlockedSkills.Count(),
              CountGranted(rising) + static_cast<int>(Database::Reward::GetDefaultSkills().size()));
  }

  // One that an earlier version has granted stays, though its milestone now has others. In the end all are there.
  rising.unlockedSkillsByReward = {
      {Database::Reward::GetEntity("kitchen 1")->GetId(), {Database::Skill::Require("soda").GetId()}}};
  grantRewards(rising);
  EXPECT_TRUE(rising.unlockedSkills.Contains(Database::Skill::Require("soda").GetId()));
  rising.rewardsPoints.Set(1'000'000);
  grantRewards(rising);
  EXPECT_EQ(static_cast<size_t>(rising.unlockedSkills.Count()), Database::Reward::GetAllSkills().size());

  StartProfile().rewardsPoints.Set(1'000'000);
  // The profile was never saved before this, so it starts afresh, and the next start has to show
  // the rewards for its points.
  profile->Save(true);
  Profile& record = StartProfile();
  const auto granted = record.unlockedSkillsByReward;
  EXPECT_GT(CountGranted(record), 0);
  EXPECT_EQ(record.unlockedSkills.Count(),
            CountGranted(record) + static_cast<int>(Database::Reward::GetDefaultSkills().size()));
  const RowId earned = granted.begin()->value.begin()[0];
  // One skill comes from a reward and the other is the first unlocked one, so that the deck can
  // lose one and keep one.
  record.decks.push_back({"mine", {earned, *record.unlockedSkills.begin()}, 1});
  record.unlockedSkillsByReward[RowId{1, 2}].Add(earned);  // a reward that is no more
  profile->Save(true);
  EXPECT_EQ(StartProfile().unlockedSkillsByReward, granted);

  // Without points the rewards are withdrawn at the next start, and the deck shrinks from two
  // skills to the one that is still unlocked.
  root->Get<Profile>().rewardsPoints.Set(0);
  profile->Save(true);
  Profile& poor = StartProfile();
  EXPECT_TRUE(poor.unlockedSkillsByReward.IsEmpty());
  EXPECT_EQ(poor.decks.back().skills.size(), 1u);
}

// Whatever rewards draw, the early ones bring what the conditions with tags ask for.
TEST_F(ProfileTest, EverybodyCanMeetTheConditionsOfUnlocks) {
  Profile& record = StartProfile();
  record.rewardsPoints.Set(3'500);
  for (int draw = 0; draw < 20; ++draw) {
    // Granted skills are kept, so without this the later rounds would repeat the first draw.
    record.unlockedSkillsByReward = {};
    grantRewards(record);
    Database::Achievement::ForEachEntity([&](Database::Achievement& row) {
      if (!row.name().starts_with("unlock_combination_")) return;
      const Database::combination& wanted = *row.combination()->front();
      const auto counts = [&](RowId id) {
        return has(Database::Skill::GetEntity(id)->tags().Get(), wanted.tag().Get());
      };
      // Counts the unlocked skills that have the tag of the condition, which needs at least that
      // many of them.
      EXPECT_GE(std::ranges::count_if(record.unlockedSkills, counts), wanted.count()) << row.name();
    });
  }
}

TEST_F(ProfileTest, UpgradesShowInTheNumbersOfANewRun) {
  struct Case {
    const char* upgrade;
    int level;
    float before, after, sign = 1;
  };
  // The bonuses add up over the levels: 100 grows by 20% to 120 and 75 by 12% to 84. Haste has the
  // sign -1, so its 10% are taken off: 0.9 becomes 0.81.
  for (const auto& [name, level, before, after, sign] :
       {Case{"health", 2, 100, 120}, {"speed", 3, 75, 84}, {"haste", 3, 0.9f, 0.81f, -1}}) {
    Profile& record = StartProfile();
    record.activeMetaSkills.Add(Database::Upgrade::GetEntityByKeyNameAndLevel(name, level)->GetId());
    const auto isMeant = [&](Database::Upgrade& row) { return row.name() == name; };
    EXPECT_FLOAT_EQ(Upgrades::improved(record, before, isMeant, sign), after) << name;
    // If no upgrade is chosen the number must come back exactly, not merely close to it.
    EXPECT_EQ(Upgrades::improved(record, before, [](auto&) { return false; }), before);
  }
}

// A run's coins are in the profile before the run itself is saved. Whoever goes back to an older
// file of the run must not earn them twice.
TEST_F(ProfileTest, OnlyARunThatFindsThemAgainTakesCoinsBack) {
  const auto run = [](uint32_t name, int coins) {
    auto world = std::make_shared<World>();
    world->Set(RunName{name});
    world->Set(GameStatistics{.coins = coins});
    return world;
  };
  StartProfile().coins.Set(105);
  {
    Slot game(Global::Worlds::GAME);
    // Save isn't given the run, so the run has to stand in the game's slot while the profile is
    // written.
    game.Create(run(7, 15));
    profile->Save(true);
  }
  const NumInt& coins = StartProfile().coins;
  // Of the 105 coins 15 came from run 7, which leaves 90 without it. Its file holds 10, so 100
  // remain; matching again changes nothing, and a file with 12 gives 102. Run 8 is another run and
  // takes nothing.
  for (const auto& [name, inFile, left] : {std::tuple(8u, 10, 105), {7, 10, 100}, {7, 10, 100}, {7, 12, 102}}) {
    profile->MatchCoins(*run(name, inFile));
    EXPECT_EQ(coins, left) << name << ' ' << inFile;
  }
}

TEST_F(ProfileTest, ARunThatIsOverGoesOnceTheProfileIsSafe) {
  // RemoveEndedRun comes last, once both the profile and the manager of saved runs are in the
  // world.
  const auto start = [this]() -> SaveGameManager& {
    StartProfile();
    root->Set<SaveGameManager>(std::make_shared<SaveGameManager>(*root));
    profile->RemoveEndedRun();
    return root->Get<SaveGameManager>();
  };
  const std::string& kept = SaveGameManager::KEPT_RUN;
  const auto file = folder.path / "savegame/savegame.bin", copy = folder.path / "copy",
             obstacle = folder.path / "profile.bin.new";
  World game;
  game.Set(LevelInfo{"one", "3"});
  start().Save(game, kept);
  EndFrame();
  // Kept outside the folder of saved runs, to be put back later.
  std::filesystem::copy(file, copy);
  std::filesystem::create_directory(obstacle);
  const Engine::LogCapture log;
  // Both rounds end the run while the profile can't be written. The first stops there, and the
  // next start still finds the run, as the profile on disk doesn't know of its end. The second
  // clears the way and waits for the retry.
  for (const bool isKilled : {true, false}) {  // before the disk has room again
    SaveGameManager& saves = start();
    EXPECT_TRUE(saves.HasSavedGame(kept));
    profile->ForgetRun();
    trySave(root->Get<Profile>());
    // The run is hidden at once, but its file stays until the profile is on disk. If it went
    // earlier, a crash could lose both the run and what it earned.
    EXPECT_FALSE(saves.HasSavedGame(kept));
    EXPECT_TRUE(exists(file));
    if (isKilled) continue;
    std::filesystem::remove(obstacle);
    for (int i = 0; i < 610; ++i) loop.Step();
    EXPECT_FALSE(exists(file));
  }
  std::filesystem::copy(copy, file);  // as if it had been killed before the file went
  EXPECT_FALSE(start().HasSavedGame(kept));
  EXPECT_FALSE(exists(file));
  // The profile's note concerns the run that ended, so a run saved after it counts again.
  start().Save(game, kept);  // another one
  EXPECT_TRUE(start().HasSavedGame(kept));
}

TEST_F(ProfileTest, PuppetsAreStillCountedWhenOthersLackAClassToo) {
  const auto kind = Database::Unit::Require("Puppet").Kind();
  StartProfile().killCountsByClass = {{Global::UnitClass::Zombie, 2}, {Global::UnitClass::Universal, 5}};
  profile->Save(true);
  // The 5 kills under Universal must be found under the puppet's own class, with two entries as
  // before. The second start shows that repeating this neither adds nor loses anything.
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(StartProfile().killCountsByClass.Get(kind), 5);
    EXPECT_EQ(root->Get<Profile>().killCountsByClass.Count(), 2);
    profile->Save(true);
  }
}

TEST_F(ProfileTest, ResetKeepsWhatBelongsToTheAccount) {
  Profile& record = StartProfile();
  record.survivalPoints = 7;
  record.coins.Set(100);
  record.currentQuib = "5";
  bool wasTold = false;
  const auto told = root->Subscribe<ResetDataMessage<Profile>>([&](const auto&) { wasTold = true; });
  // The reset works in place: the reference stays valid and the profile keeps its manager, through
  // which later changes are saved.
  record.Manager->Reset();
  EXPECT_TRUE(wasTold);
  EXPECT_EQ(record.survivalPoints, 7);
  EXPECT_EQ(record.coins, 0);
  EXPECT_EQ(record.currentQuib, "3");
  EXPECT_EQ(record.Manager, profile.get());
  EXPECT_FALSE(record.newUnlockedSkills.IsEmpty());
}

TEST_F(ProfileTest, IsWrittenAtMostEveryTenSeconds) {
  Profile& record = StartProfile();
  EndFrame();
  const std::string first = Read("profile.bin");
  EXPECT_FALSE(first.empty());
  // Just a request. After 540 steps, nine seconds at 60 steps a second, the file must be
  // untouched; 70 more take it past ten.
  record.Manager->Save(false);
  for (int i = 0; i < 540; ++i) loop.Step();
  EXPECT_EQ(Read("profile.bin"), first);
  for (int i = 0; i < 70; ++i) loop.Step();
  // The test changes nothing in the record, so it relies on a second writing giving different
  // bytes.
  EXPECT_NE(Read("profile.bin"), first);
}

TEST_F(ProfileTest, CheatCodeGrantsItsSkillOnce) {
  Profile& record = StartProfile();
  const Engine::LogCapture log;
  // The second message must neither grant the skill again nor add it to the lists twice.
  for (int i = 0; i < 2; ++i) root->Publish(CheatCodeMessage{CheatCode::Demake});
  EXPECT_EQ(record.cheatSkills.Count(), 1);
  EXPECT_TRUE(record.unlockedSkills.Contains(*record.cheatSkills.begin()));
  EXPECT_EQ(record.allSkills.back(), *record.cheatSkills.begin());
  EXPECT_EQ(log.lines.size(), 1u);
}

TEST(RunSaving, SavingFreesTheWayEvenWhenItFails) {
  using Data::Components::Input::SaveLoadInputState;
  try {
    SaveLoadInputState saving;
    EXPECT_TRUE(saving.Lock());
    EXPECT_FALSE(SaveLoadInputState().Lock());
    // The failed attempt above has already been destroyed. If its destructor freed the lock, this
    // one would succeed.
    EXPECT_FALSE(SaveLoadInputState().Lock()) << "nobody frees what another holds";
    // Leaving the block by an exception destroys saving, which frees the lock before the last
    // check.
    throw std::exception();
  } catch (const std::exception&) {
  }
  EXPECT_TRUE(SaveLoadInputState().Lock());
}

TEST_F(ManagersTest, RunsComeBackFromTheirFiles) {
  SaveGameManager saves(*root);
  EXPECT_FALSE(saves.HasSavedGame());
  EXPECT_THROW(saves.Load(), Engine::FileNotFoundError);
  World game;
  game.Set(LevelInfo{"one", "3"});
  saves.Save(game);
  // The literal is split because a hex escape takes in every hex digit after it: \xa5 would
  // swallow the 1.
  EXPECT_TRUE(Read("savegame/savegame.bin")
                  .starts_with("\x93\xa5"
                               "1.0.0\xc3"));
  EXPECT_EQ(saves.Load("savegame")->Get<LevelInfo>().levelName, "one");
  // The task gets its result while the loop is stepped, so waiting without stepping would never
  // end.
  const auto task = saves.LoadAsync();
  while (!task.IsDone()) loop.Step();
  EXPECT_EQ(task.GetResult()->Get<LevelInfo>().levelName, "one");
  // The same beginning with the mark false: such a file gives no world, but no exception either.
  Write("savegame/other.bin",
        "\x93\xa5"
        "1.0.0\xc2\xc0");
  EXPECT_EQ(saves.Load("other"), nullptr);
  // Here the mark is true and the three bytes for the world are nonsense, which throws. Both bad
  // files are set aside, so two names are taken.
  Write("savegame/other.bin",
        "\x93\xa5"
        "1.0.0\xc3\xc4\x03"
        "abc");
  EXPECT_THROW(saves.Load("other"), Engine::Error);
  EXPECT_FALSE(Exists("savegame/other.bin"));
  EXPECT_TRUE(Exists("savegame/other.bin.unreadable") && Exists("savegame/other.bin.unreadable2"));
  // These names hold characters that file systems may refuse, or mean a folder. A new manager has
  // to find them again from the name alone.
  for (const char* name : {"läuft: \"1/2\" *?\n", "..", ".", " "}) {
    saves.Save(game, name);
    EXPECT_EQ(SaveGameManager(*root).Load(name)->Get<LevelInfo>().levelName, "one") << name;
  }
  // A name that would lead out of the folder to another record is refused.
  EXPECT_THROW(saves.Save(game, "../profile"), Engine::ArgumentError);

  const Engine::LogCapture log;
  // This file exists on Linux but can't be removed. Deleting it logs a line instead of throwing.
  const std::string stubborn = "/proc/self/status";
  EXPECT_TRUE(saves.HasSavedGame(stubborn));
  saves.Delete(stubborn);
  EXPECT_FALSE(saves.HasSavedGame(stubborn)) << "what can't be removed is forgotten";
  EXPECT_EQ(log.lines.size(), 1u);
}

}  // namespace
}  // namespace Save
