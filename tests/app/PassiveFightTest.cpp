// Passive cards in a real fight: from their rows to what they do to numbers.

#include <fstream>

#include <gtest/gtest.h>

#include "Program.h"
#include "assets/EntityFacade.h"
#include "assets/Passives.h"
#include "data/DamageExtensions.h"
#include "data/EntityExtensions.h"
#include "data/Projectiles.h"
#include "data/Shop.h"
#include "data/Spawning.h"
#include "engine/Random.h"
#include "engine/scene/Content.h"
#include "save/RunSaving.h"

namespace App {
namespace {

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;
namespace fs = std::filesystem;

// A row that needs no more than its mechanic, and a fight in which its owner has it.
struct Case {
  // The row is a piece of JSON that Content() completes with a name and trigger tags. The fight is
  // compared with the text of Fight() as a whole, so the order and spacing of its parts count.
  std::string row, fight;
  bool isDeadly = false;  // the first hit kills the enemy
};

// Without a card the text is "enemy 10 10, player 10": two shots of 10, and one hit of 10 taken.
// The first card adds 20 percent, so each shot takes 12. A card is called "card" and its index
// here, so moving a case renames its card.
const Case CASES[] = {
    {R"("mechanic": "DamageBonus", "parameters": {"value": 20, "percentage": true})", "enemy 12 12, player 10"},
    {R"("mechanic": "DamageBonus", "parameters": {"value": 5, "percentage": false})", "enemy 15 15, player 10"},
    {R"("mechanic": "OutcomeDamage", "parameters": {"value": 50, "percentage": true})", "enemy 15 15, player 10"},
    {R"("mechanic": "FireBurns", "parameters": {"burnTime": 0.6, "burnDamage": 2, "burnTick": 0.5})",
     "enemy 10 2 2 10 2 2, player 10"},
    {R"("mechanic": "Slow", "parameters": {"freezeTime": 0.5, "freezeMult": 0.6})", "enemy 10 10, player 10, speed 6"},
    {R"("mechanic": "Stun", "parameters": {"duration": 0.5})", "enemy 10 10, player 10, speed 0"},
    {R"("tags": "Shot", "mechanic": "BurningGround",
        "parameters": {"damage": 3, "duration": 0.6, "tick": 0.5, "radius": 10, "effect": "mage fire"})",
     "enemy 10 3 3 10 3 3, player 10"},
    {R"("mechanic": "Burst", "parameters": {"value": 2, "delay": 0.2})", "enemy 10 10 10 10 10 10, player 10"},
    {R"("mechanic": "Duplicator", "parameters": {"value": 2, "maxAngle": 9})", "enemy 30 30, player 10, astray"},
    {R"("mechanic": "Splash", "parameters": {"radius": 60, "mult": 0.5})", "enemy 10 10, player 10, other 5 5"},
    {R"("mechanic": "Knockback", "parameters": {"speed": 80, "acceleration": -200})", "enemy 10 10, player 10, pushed"},
    {R"("mechanic": "Deflektor", "parameters": {"angle": 90, "randomize": false})", "enemy, player 10, astray"},
    {R"("mechanic": "Fragility", "parameters": {"percent": 50})", "enemy 10 15, player 10"},
    {R"("mechanic": "DistanceDamage", "parameters": {"maxDistance": 1000000, "value": 30})", "enemy 13 13, player 10"},
    {R"("mechanic": "Evasion", "parameters": {"value": 100})", "enemy 10 10, player"},
    {R"("mechanic": "Evasion", "parameters": {"value": 100, "damageType": "Magical"})", "enemy 10 10, player 10"},
    {R"("mechanic": "ReflectDamage", "parameters": {"value": 50, "percentage": true})", "enemy 5 10 10, player 10"},
    {R"("mechanic": "ReflectDamage", "parameters": {"value": 3})", "enemy 3 10 10, player 10"},
    {R"("mechanic": "QualityBonus", "parameters": {"value": 4, "quality": 1})", "enemy 14 14, player 10"},
    {R"("mechanic": "LowHpBoost", "parameters": {"stat": "Damage", "threshold": 1, "value": 4})",
     "enemy 14 14, player 10"},
    {R"("mechanic": "MaxHitBonus", "parameters": {"value": 1})", "enemy 10 10, player 10, other 10 10"},
    {R"("mechanic": "OnSkillActivation", "parameters": {"targetAmount": 2, "rowID": "answer"})",
     "enemy 10 7 10, player 10"},
    {R"("mechanic": "CompleteFreeze", "combineWith": ["cold"])", "enemy 10 10, player 10, speed 0"},
    {R"("mechanic": "ParticlesAura", "subSkills": ["draught around"])", "enemy 10 10, player 10, speed 7"},
    {R"("mechanic": "FixedAngle", "isActive": true, "projectile": "drop", "cooldown": 1000,
        "parameters": {"damage": 0, "angle": 0}, "subSkills": ["bounce"])",
     "enemy 10 10, player 10, astray"},
    {R"("mechanic": "OnKillCounter", "parameters": {"targetAmount": 1, "rowID": "answer"})",
     "enemy 10, player 10, other 7 10", true},
    {R"("mechanic": "ChainDeath", "parameters": {"onlyUntargeted": false, "damageMultiplier": 0.5})",
     "enemy 10, player 10, other 5 10", true},
};
// What some of them bring or fire.
constexpr std::string_view COMPANIONS = R"(
    {"name": "answer", "mechanic": "Instant", "tags": "Aoe", "parameters": {"damage": 7, "radius": 5}},
    {"name": "cold", "mechanic": "Slow", "triggertags": "Shot", "parameters": {"freezeTime": 0.5, "freezeMult": 0.6}},
    {"name": "draught around", "mechanic": "DataHandler", "parameters":
      {"handlerType": "ModifyStat", "stat": "Speed", "percentage": true, "value": 70, "duration": 0.5}},
    {"name": "later fire", "mechanic": "FireBurns", "triggertags": "Shot",
      "parameters": {"burnTime": 0, "burnDamage": 2, "burnTick": 0.5}},
    {"name": "later ground", "mechanic": "BurningGround", "triggertags": "Shot",
      "parameters": {"damage": 3, "duration": 0, "tick": 0.5, "radius": 10, "effect": "mage fire"}},
    {"name": "later frost", "mechanic": "Slow", "triggertags": "Shot", "parameters": {"freezeTime": 0, "freezeMult": 0.6}},
    {"name": "later daze", "mechanic": "Stun", "triggertags": "Shot", "parameters": {"duration": 0}})";

// Plays short staged fights with one known shot and writes down what happened as text, so that a
// card's effect shows as a difference between two strings. Content() builds the card rows before
// the program starts, Begin() finds the world and the player and empties the field, Give() and
// Stash() bring cards in and out of play, and Fight() does the measuring. After Restore() the run
// lives in another world, so entities kept from before must not be used any more.
struct PassiveFightTest : testing::Test {
  // The game's content, with cards of this test's own. Whatever begins with it has the same luck each time.
  static const fs::path& Content() {
    Engine::Random::seed(1);
    // The name is fixed once per process, but the copy is made anew for each test. Copying fails
    // on files that already exist, so the destructor has to remove the folder each time.
    static const fs::path folder = fs::temp_directory_path() / fmt::format("quib-cards-{}", getpid());
    fs::copy("content", folder, fs::copy_options::recursive);
    std::ifstream rows("content/Database/Skill.json");
    std::string text((std::istreambuf_iterator<char>(rows)), {});
    // Cuts off the end of the array so that rows can be added. The shot's row brings a comma on
    // both sides, the companions none, and each card one in front; the closing bracket is written
    // last.
    text.erase(text.rfind(']'));
    text += R"(, {"name": "shot", "quality": 1, "mechanic": "FixedAngle", "tags": "Shot", "isActive": true,
                  "projectile": "spit", "cooldown": 1000, "parameters": {"damage": 10, "angle": 0}},)";
    text += COMPANIONS;
    // Doubled braces come out as single ones. The case's row is an argument, not part of the
    // format, so its own braces stay as they are.
    for (size_t i = 0; i < std::size(CASES); ++i)
      text += fmt::format(R"(, {{"name": "card {}", "triggertags": "Shot", {}}})", i, CASES[i].row);
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before the root is changed.
    std::ofstream(folder / "Database" / "Skill.json") << text << "]";
    Engine::Content::setRoot(folder);
    return folder;
  }
  // This body runs before the members are destroyed, so the program shuts down with the usual
  // content root in place again.
  ~PassiveFightTest() override {
    Engine::Content::setRoot("content");
    fs::remove_all(content);
  }
  PassiveFightTest() {
    Begin();
    // The shot has to be given after this loop, or it would be disposed of as well.
    for (const Entity skill : Find<Skill>()) skill.Set<Disposing>();
    Give("shot");
  }

  template <class... T>
  std::vector<Entity> Find() {
    // The result is a snapshot, so callers may tag or dispose of entities while they walk through
    // it. Whatever is marked as Disposing no longer shows up, even before a step has removed it.
    std::vector<Entity> found;
    world->GetEntities().With<T...>().template Without<Disposing>().ForEach(
        [&](Entity entity) { found.push_back(entity); });
    return found;
  }
  // In a run that has just begun or come back.
  void Begin() {
    world = program.TryGetGame();
    player = Find<PlayerComponent, Position>()[0];
    for (const Entity rules : Find<RuleSet>())  // nobody comes by himself
      if (!rules.Has<WinCondition>()) rules.Set<Disposing>();
    for (const Entity unit : Find<RVOAgent, UnitClass>()) {  // nor is there anybody
      if (unit == player) continue;
      Engine::Destroy(*TryGetSceneObject(unit));
      unit.Set<Disposing>();
    }
  }
  // Loading takes effect only while the loop runs, so frames pass until the game's world is no
  // longer the old one. Begin() then fetches world and player anew, but leaves the skills alone:
  // cards that still work afterwards came out of the save.
  void Restore() {
    Save::saveRun(program.GetInput(), "run");
    Save::loadRun("run");
    while (program.TryGetGame() == world) program.loop.Step();
    program.Step(0.1f);
    Begin();
  }
  Entity Give(const std::string& name) { return DataAccess::EntityFacade::GetSkill(*world, name, 1, player, 0); }
  void Stash(Entity card) {
    card.Set<Stashed>();
    // Child skills are entities of their own and don't get the tag from their parent. Only direct
    // children are looked for.
    for (const Entity child : Find<ChildSkill>())
      if (child.Get<ChildSkill>().parent == card) child.Set<Stashed>();
  }

  // The place is relative to the player. The enemy is used right after publishing, without a step,
  // which relies on the immediate spawn. Its values are set afterwards to replace those of its
  // row: health enough to outlast a fight, no armor to blur the numbers, and the speed of 10 from
  // which Fight() measures slowing.
  Entity AddEnemy(glm::vec2 place) {
    Entity enemy;
    const auto spawned = world->Subscribe<UnitSpawnedMessage>([&](const auto& message) { enemy = message.entity; });
    world->Publish(UnitSpawningMessage{.position = player.Get<Position>().value + place,
                                       .id = Database::Unit::Require("Zombie").GetId(),
                                       .targetType = {TargetType::ENEMY},
                                       .immediate = true});
    enemy.Set(Health{1000});
    enemy.Set(Armor{0});
    enemy.Get<RVOAgent>().speed.Set(10);
    enemy.Set<Casting>();  // it never strikes by itself
    return enemy;
  }

  // The player fires twice to the right, with two enemies there or another way, and is hit once for 10. Tells who lost
  // how much health, step by step, and what became of the enemy and the shots.
  std::string Fight(glm::vec2 way = {1, 0}, bool isDeadly = false) {
    // Both stand in the same direction, at 40 and 80, so a plain shot meets the first, and the
    // other is hurt only if something spreads or the first is dead.
    const Entity enemy = AddEnemy(way * 40.f), other = AddEnemy(way * 80.f);
    // Exactly the damage of one plain shot.
    if (isDeadly) enemy.Set(Health{10});
    player.Set(Health{1000});
    world->Get<TimeComponent>().time.Set(0);  // no boss comes
    program.Step(0.1f);
    std::map<Entity, std::string> hits;
    std::map<Entity, float> sums;
    // Listening begins after the step above, so changes from setting up the fight aren't written
    // down.
    const auto hurt = world->Subscribe<HealthChangedMessage>([&](const HealthChangedMessage& m) {
      hits[m.entity] += fmt::format(" {:.3g}", m.damage);
      sums[m.entity] += m.damage;
    });
    // The player is hit before the first frame, so thorns answer ahead of any shot: half of 10
    // gives "enemy 5 10 10".
    PayloadDamageUpon(enemy, enemy, player, 10, DamageType::Physical);
    float slowest = 10, farthest = 0;
    bool isAstray = false;
    for (int frame = 0; frame < 100; ++frame) {
      // The shot's cooldown of 1000 would not end within the fight, so it is lifted by hand, once
      // for each of the two shots. The 54 frames after the second leave time for burning and
      // repeated shots.
      if (frame == 0 || frame == 45)
        for (const Entity skill : Find<Skill, Cooldown, Cooling>()) skill.Remove<Cooling>();
      program.loop.Step();
      // Shots fly along x, so a noticeable speed along y means that one was spread or turned
      // aside.
      for (const Entity shot : Find<Projectile, Velocity>())
        isAstray |= std::abs(shot.Get<Velocity>().value.Get().y) > 1;
      if (!enemy.Has<RVOAgent>()) continue;  // it has died
      slowest = std::min(slowest, enemy.Get<RVOAgent>().speed.Get());
      farthest = std::max(farthest, glm::distance(enemy.Get<Position>().value, player.Get<Position>().value));
    }
    std::string text = fmt::format("enemy{}, player{}", hits[enemy], hits[player]);
    // Asking with contains() first matters, since indexing would add an empty entry for somebody
    // who was never hit.
    if (hits.contains(other)) text += fmt::format(", other{}", hits[other]);
    if (slowest < 10) text += fmt::format(", speed {}", slowest);
    // The enemy starts at 40, which leaves 5 for small movements that no card caused.
    if (farthest > 45) text += ", pushed";
    if (isAstray) text += ", astray";
    // Totals for tests in which the order of hits is of no interest.
    lost = {sums[enemy], sums[other]};
    for (const Entity unit : {enemy, other}) {
      // An enemy that died in the fight may be gone already. The rest are removed so that the next
      // fight starts on an empty field.
      if (!unit.IsAlive()) continue;
      Engine::Destroy(*TryGetSceneObject(unit));
      unit.Set<Disposing>();
    }
    program.Step(0.1f);
    return text;
  }

  // Has to stay ahead of program: members are built in this order, and the program must start with
  // the content root already changed.
  const fs::path content = Content();
  Program program;
  Norvec::World* world = nullptr;
  Entity player;
  std::array<float, 2> lost{};  // by the enemies in the last fight
};

// Four fights for each case: with the card, with it stashed, with a new copy after a restore, and
// with that copy disposed of.
TEST_F(PassiveFightTest, EachDoesWhatItSaysForAsLongAsItIsInPlay) {
  for (size_t i = 0; i < std::size(CASES); ++i) {
    const auto& [row, with, isDeadly] = CASES[i];
    SCOPED_TRACE(row);
    // A deadly first shot leaves the second one free to reach the enemy behind.
    const std::string without = isDeadly ? "enemy 10, player 10, other 10" : "enemy 10 10, player 10";
    const auto fight = [&, isDeadly = isDeadly] { return Fight({1, 0}, isDeadly); };
    const std::string name = fmt::format("card {}", i);
    const Entity card = Give(name);
    EXPECT_EQ(fight(), with);
    Stash(card);
    EXPECT_EQ(fight(), without);
    card.Set<Disposing>();  // as cards that are merged into a new one
    // No step has run since the old copy was marked, so the run is saved with that mark still
    // fresh. The restored fight must show the effect of one card and not of two: 12 for the first
    // case, for example.
    Give(name);
    Restore();
    EXPECT_EQ(fight(), with);
    // The handle from Give() belongs to the world before the restore, so the card is looked up by
    // name.
    for (const Entity skill : Find<Skill>())
      if (skill.Get<Skill>().name == name) skill.Set<Disposing>();
    program.Step(0.1f);
    EXPECT_EQ(fight(), without);
  }
}

// As a card says whose status comes with a later level.
TEST_F(PassiveFightTest, WhatLastsNoTimeIsGivenToNobody) {
  world->Get<Components::Shopping::Shop>().slots.Set(10);
  // Their times are 0 but their damage and strength are not, so a status given by mistake would
  // show, as an extra 2 from burning or a speed of 6.
  for (const char* card : {"later fire", "later ground", "later frost", "later daze"}) Give(card);
  EXPECT_EQ(Fight(), "enemy 10 10, player 10");
}

// Doubled, repeated, turned aside, splashing and setting on fire, and the same again in a restored run.
TEST_F(PassiveFightTest, AllOfThemWorkOnOneShot) {
  world->Get<Components::Shopping::Shop>().slots.Set(10);
  // Cards are picked by searching the row's text, so a new case that contains one of these words
  // would join in and change the sums.
  for (const char* mechanic : {"Duplicator", "Burst", "Deflektor", "Splash", "FireBurns"})
    for (size_t i = 0; i < std::size(CASES); ++i)
      if (CASES[i].row.find(mechanic) != std::string::npos) Give(fmt::format("card {}", i));
  for (int run = 0; run < 2; ++run) {
    // The enemies stand at a right angle to the line of fire, and the card that turns shots by 90
    // degrees brings them there. A value of 2 adds two shots to the first, hence both factors of
    // 3: 180 + 6 = 186 for the near enemy and 90 + 6 = 96 for the other.
    Fight({0, 1});
    // Two shots in volleys of three, each fired three times; half of it reaches the other one. Both burn, for 2 a time.
    EXPECT_EQ(lost, (std::array{2 * 3 * 3 * 10.f + 3 * 2, 2 * 3 * 3 * 5.f + 3 * 2}));
    Restore();
  }
}

TEST_F(PassiveFightTest, LuckBringsMorePickups) {
  const auto countPickups = [&] {
    for (int i = 0; i < 40; ++i) {
      // Bare entities with a place, drops and the Dying tag are enough, no real units are needed.
      // They lie in a grid of 8 by 5, 40 apart.
      const Entity fallen = world->CreateEntity();
      fallen.Set(Position::Of({40 * (i % 8) - 140, 40 * (i / 8) - 100}));
      fallen.Set(Components::Drops::Drops{Database::DropPool::Require("common").GetId(), 0.2f});
      fallen.Set<Dying>();
    }
    const size_t before = Find<Drop>().size();
    program.Step(0.05f);
    // Pickups of an earlier call still lie around, so only the increase counts.
    return Find<Drop>().size() - before;
  };
  const size_t plain = countPickups();
  player.Get<PlayerComponent>().dropChanceMultiplier.Set(4);
  // Drops are a matter of luck, so a fourfold multiplier is only asked to more than double them.
  EXPECT_GT(countPickups(), 2 * plain);
}

// Whoever hits himself is hurt by each of his thorns once.
TEST_F(PassiveFightTest, ReflectedHarmIsNotSentBack) {
  // Finds both cards of this mechanic: one returns 50 percent, the other a flat 3.
  for (size_t i = 0; i < std::size(CASES); ++i)
    if (CASES[i].row.find("\"ReflectDamage\"") != std::string::npos) Give(fmt::format("card {}", i));
  player.Set(Health{1000});
  player.Set(Armor{0});
  PayloadDamageUpon(player, player, player, 10, DamageType::Physical);
  program.Step(1);
  // 982 is left. If returned harm were returned again, the 5 and the 3 would set off further
  // losses.
  EXPECT_EQ(player.Get<Health>().current, 1000 - 10 - 5 - 3);
}

}  // namespace
}  // namespace App
