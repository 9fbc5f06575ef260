/*
 * Checks that deeds in a run, in the menus and in the profile earn the right achievements, and
 * that these survive restarts and failing services. The fixture writes small data tables to a
 * temporary folder, loads them, and builds three worlds, a platform service and the manager on top
 * of them. A test then adds components, publishes messages or edits the profile, and reads from
 * the profile what has been earned. Quit followed by Start plays a restart on the same saved
 * files.
 */
#include "platform/AchievementsManager.h"

#include <gmock/gmock.h>

#include <fstream>

#include "../LoggedErrors.h"
#include "data/Catalogue.h"
#include "database/Database.h"
#include "engine/loop/Loop.h"
#include "save/FileManager.h"
#include "save/ProfileManager.h"
#include "session/SkillTagManager.h"
#include "worlds/WorldManager.h"

namespace Managers {
namespace {

using namespace Data::Components;
using namespace Data::Messages;
using Global::SkillType;
using Global::UnitClass;
using Platforms::LocalGameServices;

// One achievement of every kind, named after what earns it.
constexpr std::pair<std::string_view, std::string_view> TABLES[] = {
    {"Achievement", R"([
      { "name": "3 zombies", "type": "KillUnitClass", "unitType": "Zombie", "threshold": 3 },
      { "name": "a kite", "type": "KillUnitClass", "unit": "Kite", "threshold": 1 },
      { "name": "better pebble", "type": "ReachSkillLevel", "skill": "pebble", "threshold": 2 },
      { "name": "level 1", "type": "WinLevel", "threshold": 1, "sub_ach": ["creature", "level 1 again"] },
      { "name": "level 1 again", "type": "Sub" },
      { "name": "creature", "type": "Sub" },
      { "name": "2 of fire", "type": "ReachTagCombination", "combination": [{ "tag": "Fire", "level": 1, "count": 2 }] },
      { "name": "win with ice", "type": "WinWithTagCombination", "threshold": 2, "combination": [{ "tag": "Ice", "level": 1, "count": 1 }] },
      { "name": "new skill", "type": "UnlockSkill", "skill": "snowball" },
      { "name": "all skills", "type": "UnlockAllSkills" },
      { "name": "all creatures", "type": "UnlockAllQuibs" },
      { "name": "all levels", "type": "UnlockAllLevels", "excludeFromAchievements": true },
      { "name": "a minute", "type": "SurvivalTime", "threshold": 60 },
      { "name": "no pickups", "type": "WinWithoutDropCollected" },
      { "name": "no damage", "type": "WinWithoutDamaged" },
      { "name": "summons", "type": "WinWithOnlySummons" },
      { "name": "5 gifts", "type": "FreeSkillsStars", "threshold": 5 },
      { "name": "all upgrades", "type": "AllUpgrades" },
      { "name": "lessons", "type": "TutorialComplete" },
      { "name": "goose", "type": "CreepyGoose" },
      { "name": "bad luck", "type": "DieWithBoss" },
      { "name": "cheat", "type": "Demake" },
      { "name": "everything", "type": "GetAllAchievements" }])"},
    {"Skill", R"([
      { "name": "pebble", "level": 1 }, { "name": "pebble", "level": 2 }, { "name": "snowball", "level": 1, "tags": "Ice" },
      { "name": "match", "level": 1, "tags": "Fire" }, { "name": "torch", "level": 1, "tags": "Fire" },
      { "name": "dog", "level": 1, "tags": "Summon" }])"},
    {"Level",
     R"([{ "name": "1", "type": "Default" }, { "name": "2", "type": "Default" }, { "name": "endless", "type": "Survival" }])"},
    {"Unit", R"([{ "name": "Quib" }, { "each": ["Kite", "Puppet"], "name": "{1}", "unitClass": "Universal" }])"},
    {"PlayerParameters",
     R"([
      { "name": "3", "unit_": "Quib", "dropCollectionRadius": 1, "experienceLvl1": 1, "experienceMult": 1 },
      { "name": "4", "unit_": "Quib", "dropCollectionRadius": 1, "experienceLvl1": 1, "experienceMult": 1, "unlockCondition": "creature" }])"},
    {"Upgrade", R"([{ "name": "health", "level": 1 }, { "name": "health", "level": 2 }])"},
    {"Reward",
     R"([{ "name": "first", "skill": "pebble" }, { "name": "second", "skill": "snowball", "threshold": 50 }])"}};

// Holds what outlives a run: files, profile and skill tags. Create and Construct are called in
// this constructor's body because only there does the virtual ConstructSingletons resolve to this
// type, with _folder already set.
struct Root final : WorldManager {
  explicit Root(const std::filesystem::path& folder) : WorldManager(Global::Worlds::ROOT), _folder(folder) {
    Create();
    Construct();
  }
  void ConstructSingletons() override {
    // The file manager goes in first, so it is already there when the profile manager is built
    // from this world.
    GetWorld()->Set<IFileManager>(std::make_shared<Platforms::Files::PCFileManager>(_folder));
    GetWorld()->Set<ProfileManager>(std::make_shared<ProfileManager>(*GetWorld()));
    GetWorld()->Set<SkillTagManager>(std::make_shared<SkillTagManager>());
  }
  const std::filesystem::path _folder;
};

struct Input final : WorldManager {
  Input() : WorldManager(Global::Worlds::INPUT) { Create(); }
  void ConstructSingletons() override {}
};

// Has no world until Begin creates one, since a run's level must be set between Create and
// Construct.
struct Game final : WorldManager {
  Game() : WorldManager(Global::Worlds::GAME) {}
  void ConstructSingletons() override {}
};

struct AchievementsTest : testing::Test {
  AchievementsTest() {
    std::filesystem::create_directories(folder);
    // The stream is a temporary that closes at the end of the statement, so each table is complete
    // on disk before Load reads the folder. Mistakes in the tables fail the test with their text.
    for (const auto& [table, rows] : TABLES) std::ofstream(folder / fmt::format("{}.json", table)) << rows;
    for (const auto& mistake : Database::Load(folder)) ADD_FAILURE() << mistake.ToText();
    Database::InitUnmanagedParameters();
    Start();
  }
  ~AchievementsTest() override {
    for (int i = 0; i < 60; ++i) loop.Step();  // what is being written needs its folder
    Quit();
    std::filesystem::remove_all(folder);
  }

  void Start() {
    // The place for saved files is the same at every start, so a second Start finds what the run
    // before it left there.
    root.emplace(folder / "saved");
    input.emplace();
    game.emplace();
    services = std::make_shared<LocalGameServices>(folder / "saved", Platforms::achievementNames());
    platform.emplace(services, true);
    manager.emplace(*platform);
    // The platform needs a few frames to hear from its service.
    for (int i = 0; i < 5; ++i) loop.Step();
  }
  void Quit() {
    // Without a root there is no profile to save, so a repeated Quit does nothing. The parts go in
    // the reverse of their building order, because the manager was built on the platform and the
    // platform on the services.
    if (root) GetProfile().Manager->Save(true);
    manager.reset(), platform.reset(), services.reset(), game.reset(), input.reset(), root.reset();
  }

  Profile& GetProfile() { return root->Get<Profile>(); }
  void Change(const std::function<void(Profile&)>& change) {
    // Tests look at the outcome straight after the save, without a step of the loop.
    change(GetProfile());
    GetProfile().Manager->Save(false);
  }
  void Begin(const std::string& level) {
    // A run that is still open is disposed of first, and entities taken from it must not be used
    // any more. Level, kind and time go into the new world before Construct, and the player joins
    // after it.
    if (game->GetWorld()) game->DisposeInternals(true);
    game->Create();
    World& world = *game->GetWorld();
    world.Set(LevelInfo{level, "3"});
    world.Set(level == "endless" ? Global::LevelType::Survival : Global::LevelType::Default);
    world.Set(TimeComponent{});
    game->Construct();
    player = Add(UnitClass::Novice, TargetType::PLAYER);
    player.Set(PlayerComponent{});
  }
  Entity Add(UnitClass unitClass, uint32_t team) {
    const Entity unit = game->GetWorld()->CreateEntity();
    unit.Set(unitClass);
    unit.Set(TargetType{team});
    return unit;
  }
  void Give(std::string_view name, int level = 1) {
    // Name and level must be a row of the Skill table, as the pointer is used without a check.
    // Skill is set last, so whatever reacts to it finds the tags and the owner in place.
    const auto* row = Database::Skill::GetEntityByKeyNameAndLevel(name, level);
    const Entity card = game->GetWorld()->CreateEntity();
    card.Set(row->tags().Get());
    card.Set(Owner{player});
    card.Set(Skill{row->GetId(), row->name(), level});
  }
  void End(bool isWon) { game->GetWorld()->Publish(GameSessionEndedMessage{isWon, !isWon}); }

  std::set<std::string> Earned() {
    std::set<std::string> names;
    // An id may be present with false, so the flag decides and not the entry.
    for (const auto& [id, isEarned] : GetProfile().achievements)
      if (isEarned) names.insert(Database::Achievement::GetEntity(id)->name());
    return names;
  }
  // Those that have come since the last time.
  std::set<std::string> News() {
    // Each call moves the mark: asked twice with no deed between, the second answer is empty. The
    // difference needs sorted input, which std::set gives.
    std::set<std::string> now = Earned(), news;
    std::ranges::set_difference(now, _known, std::inserter(news, news.end()));
    _known = now;
    return news;
  }

  using Names = std::set<std::string>;
  // The process id keeps test processes that run side by side out of each other's files.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("achieved-{}", getpid());
  Engine::Loop loop{Engine::Loop::Pace::Driven};
  // Declared in building order, so destruction runs from the manager back to the root even without
  // a Quit.
  std::optional<Root> root;
  std::optional<Input> input;
  std::optional<Game> game;
  std::shared_ptr<LocalGameServices> services;
  std::optional<Platforms::Achievements> platform;
  std::optional<AchievementsManager> manager;
  Entity player;

 private:
  Names _known;
};

TEST_F(AchievementsTest, EachKindIsEarnedByItsDeedAndStays) {
  EXPECT_EQ(News(), Names{});
  Begin("1");
  // Two enemy zombies are one short of three. The zombie on the player's side and the enemy of
  // another class do not count.
  Add(UnitClass::Zombie, TargetType::ENEMY).Set<Dying>();
  Add(UnitClass::Zombie, TargetType::ENEMY).Set<Dying>();
  Add(UnitClass::Zombie, TargetType::PLAYER).Set<Dying>();
  Add(UnitClass::BeeStinger, TargetType::ENEMY).Set<Dying>();
  // Kite and Puppet share a class and differ only by the unit's id. The id is set before Dying, so
  // it is known when the death is counted.
  const auto kill = [this](std::string_view name) {
    const Entity unit = Add(UnitClass::Universal, TargetType::ENEMY);
    unit.Set(Database::Unit::Require(name).GetId());
    unit.Set<Dying>();
  };
  kill("Puppet");
  EXPECT_EQ(News(), Names{});
  kill("Kite");
  EXPECT_EQ(News(), Names{"a kite"}) << "of the same class, but counted apart";
  // Level 1 of pebble is below the 2 that is asked for, and match is only the first of two Fire
  // cards.
  Give("pebble");
  Give("match");
  EXPECT_EQ(News(), Names{});
  Give("pebble", 2);
  EXPECT_EQ(News(), Names{"better pebble"});
  Give("torch");
  EXPECT_EQ(News(), Names{"2 of fire"});
  // A pickup and a wound spoil this run, so the win below brings neither "no pickups" nor "no
  // damage".
  game->GetWorld()->Publish(DropCollectedMessage{player});
  game->GetWorld()->Publish(HealthChangedMessage{.entity = player, .damage = 1});
  End(true);
  // "level 1" brings along the two in its "sub_ach". One of them, "creature", is the unlock
  // condition of the player parameters "4", so "all creatures" follows from the same win.
  EXPECT_EQ(News(), (Names{"level 1", "level 1 again", "creature", "all creatures"}));

  Begin("2");
  Add(UnitClass::Zombie, TargetType::ENEMY).Set<Dying>();  // kills count over all runs
  EXPECT_EQ(News(), Names{"3 zombies"});
  Give("dog");
  // A lost run earns nothing, although it already meets the conditions of what the win brings
  // next.
  End(false);
  EXPECT_EQ(News(), Names{});
  // Levels 1 and 2 are now won, and the Survival level is not needed for "all levels". The only
  // card in this run is dog, a summon.
  End(true);
  EXPECT_EQ(News(), (Names{"all levels", "no pickups", "no damage", "summons"}));
  Give("snowball");
  End(true);
  EXPECT_EQ(News(), Names{"win with ice"});

  // The boss is still standing when the player dies, which is what this one asks for.
  const Entity boss = Add(UnitClass::BigGuy, TargetType::ENEMY);
  boss.Set<WinCondition>();
  boss.Set<Boss>();
  player.Set<Dying>();
  EXPECT_EQ(News(), Names{"bad luck"});

  Begin("endless");
  auto& time = game->Get<TimeComponent>();
  // Time is tracked while the survival goal is open. Exactly 60 seconds do not meet the threshold
  // of 60 but 61 do, and then tracking stops.
  EXPECT_TRUE(time.tracking);
  for (const auto& [seconds, news] : {std::pair(60.f, Names{}), {61.f, Names{"a minute"}}}) {
    time.time.Set(seconds);
    game->GetWorld()->NotifyChanged<TimeComponent>();
    EXPECT_EQ(News(), news);
  }
  EXPECT_FALSE(time.tracking);

  World& menus = *input->GetWorld();
  menus.Publish(FreeSkillsPanelOpened{3});
  EXPECT_EQ(News(), Names{});
  menus.Publish(FreeSkillsPanelOpened{5});
  EXPECT_EQ(News(), Names{"5 gifts"});
  menus.Publish(TutorialSpeakerSpecialAnimationMessage{});
  EXPECT_EQ(News(), Names{"goose"});
  menus.Publish(CheatCodeMessage{CheatCode::Demake});
  EXPECT_EQ(News(), Names{"cheat"});

  // Having closed Rewards is not enough; the lessons are complete with Deckbuilder.
  Change([](Profile& profile) { profile.lastClosedTutorial = int(Global::TutorialKind::Rewards); });
  EXPECT_EQ(News(), Names{});
  Change([](Profile& profile) { profile.lastClosedTutorial = int(Global::TutorialKind::Deckbuilder); });
  EXPECT_EQ(News(), Names{"lessons"});
  // An unlocked snowball earns "new skill" but not "all skills", which waits for the 50 points of
  // the second reward.
  Change([](Profile& profile) { profile.unlockedSkills.Add(Database::Skill::Require("snowball").GetId()); });
  EXPECT_EQ(News(), Names{"new skill"});
  Change([](Profile& profile) { profile.rewardsPoints.Set(50); });
  EXPECT_EQ(News(), Names{"all skills"});
  Change([](Profile& profile) { profile.activeMetaSkills.Add(Database::Upgrade::Require("health").GetId()); });
  EXPECT_EQ(News(), Names{});
  // Each level of an upgrade is a row of its own, and both must be active. This is also the last
  // achievement open, so "everything" comes with it.
  Change([](Profile& profile) {
    profile.activeMetaSkills.Add(Database::Upgrade::GetEntityByKeyNameAndLevel("health", 2)->GetId());
  });
  EXPECT_EQ(News(), (Names{"all upgrades", "everything"}));

  const Names all = Earned();
  // Lets the pending writes finish before the restart reads them back.
  for (int i = 0; i < 50; ++i) loop.Step();
  Quit();
  Start();
  EXPECT_EQ(Earned(), all);
  platform->GetStates([](const auto& states) {
    EXPECT_EQ(states.size(), 22u);  // all but the excluded one
    for (const auto& [name, isEarned] : states) EXPECT_TRUE(isEarned) << name;
  });
  // A reset empties the list but bars nothing: the next win on level 1 earns it again.
  GetProfile().Manager->Reset();
  EXPECT_EQ(Earned(), Names{});
  Begin("1");
  End(true);
  EXPECT_TRUE(Earned().contains("level 1"));
}

// What a run has lost the right to stays lost when it is left and taken up again.
TEST_F(AchievementsTest, ARestoredRunRemembersItsStains) {
  Begin("1");
  // Healing sends the same message as a wound but leaves no stain.
  game->GetWorld()->Publish(HealthChangedMessage{.entity = player, .heal = 5});
  EXPECT_FALSE(game->Get<RunStains>().hasBeenHurt);
  game->GetWorld()->Publish(HealthChangedMessage{.entity = player, .damage = 1});
  // This has to be a copy, because the world that holds the original is disposed of next.
  const RunStains stains = game->Get<RunStains>();
  game->DisposeInternals(true);
  game->Create();
  // Begin leaves no room for this step: the stains must be in the world before Construct, which
  // has to keep them.
  game->GetWorld()->Set(stains);
  game->GetWorld()->Set(LevelInfo{"1", "3"});
  game->GetWorld()->Set(Global::LevelType::Default);
  game->GetWorld()->Set(TimeComponent{});
  game->Construct();
  End(true);
  EXPECT_FALSE(Earned().contains("no damage"));
  // Each stain costs only its own achievement, and nothing was picked up in this run.
  EXPECT_TRUE(Earned().contains("no pickups"));
}

// The platform hears at the next start of what it has missed, and what content has added is made up for.
TEST_F(AchievementsTest, WhatWasMissedIsMadeUpFor) {
  // The profile is edited behind the manager's back: "level 1" lacks its subs, and three zombies
  // are counted without a reward. The restart adds both subs, "all creatures" by way of
  // "creature", and "3 zombies", which makes five.
  GetProfile().achievements[Database::Achievement::Require("level 1").GetId()] = true;
  GetProfile().killCountsByClass[UnitClass::Zombie] = 3;
  Quit();
  Start();
  EXPECT_EQ(Earned(), (Names{"level 1", "level 1 again", "creature", "all creatures", "3 zombies"}));
  for (int i = 0; i < 20; ++i) loop.Step();
  platform->GetStates([](const auto& states) {
    EXPECT_EQ(std::ranges::count_if(states, [](const auto& state) { return state.second; }), 5);
  });
}

// A service that answers late, never, with too little, or breaks off.
struct BadServices final : LocalGameServices {
  enum Manner { Slow, Silent, Poor, Breaking } manner;
  BadServices(const std::filesystem::path& folder, Manner of)
      : LocalGameServices(folder, Platforms::achievementNames()), manner(of) {}
  Engine::Task<std::vector<Achievement>> LoadAchievements() override {
    // 20 seconds are late but still accepted, while 1e6 seconds outlast the whole test.
    if (manner == Slow) co_await Engine::delay(20);
    if (manner == Silent) co_await Engine::delay(1e6f);
    if (manner == Breaking) throw Engine::Error("broken off");
    std::vector<Achievement> all;
    for (const std::string& name : Platforms::achievementNames()) all.push_back({name});
    // Leaves 21 of the 22 names, the very counts in the error that the test allows.
    if (manner == Poor) all.pop_back();
    co_return all;
  }
  Engine::Task<bool> CompleteAchievement(std::string) override {
    if (manner == Breaking) throw Engine::Error("broken off");
    // No completion is ever confirmed, and the profile has to record it all the same.
    co_return false;
  }
};

TEST_F(AchievementsTest, NoServiceKeepsThePlayerFromEarning) {
  allowError("broken off");
  allowError("Timeout on initializing AchievementManager");
  allowError("Achievements count doesn't match. Backend count: 21. Local count: 22");
  for (const auto manner : {BadServices::Slow, BadServices::Silent, BadServices::Poor, BadServices::Breaking}) {
    // The manager goes before the platform it was built on is replaced. Clearing the profile makes
    // every manner earn "level 1" anew.
    manager.reset();
    GetProfile().achievements.Clear();
    platform.emplace(std::make_shared<BadServices>(folder, manner), true);
    manager.emplace(*platform);
    Begin("1");
    End(true);
    // Comes before the first step of the loop, so the award cannot hang on an answer from the
    // service.
    EXPECT_TRUE(Earned().contains("level 1"));
    // About 22 seconds in steps of 0.1, enough for the delay of 20 and for the time limit. Only
    // the slow service ends up initialized.
    for (float time = 0; time < 22; time += 0.1f) loop.Step(0.1);
    EXPECT_EQ(platform->IsInitialized(), manner == BadServices::Slow) << manner;
  }
}

}  // namespace
}  // namespace Managers
