#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Program.h"
#include "app/players/Buyer.h"
#include "assets/EntityFacade.h"
#include "core/RND.h"
#include "data/Projectiles.h"
#include "data/SceneLinks.h"
#include "data/Shop.h"
#include "data/Spawning.h"
#include "database/Tables.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/draw/SpriteRenderer.h"
#include "save/RunSaving.h"
#include "save/SaveGameManager.h"
#include "session/shop/ShopManager.h"
#include "worlds/WorldManager.h"

namespace App {
namespace {

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;

// Whoever adds a system that remembers something between two steps will meet this test: what a run needs to go on has
// to stand in its world.
struct RestoredRunTest : testing::Test {
  ~RestoredRunTest() override {
    for (const auto& entry : log.lines) EXPECT_LT(entry.level, Engine::LogLevel::Error) << entry.text;
  }

  // A fixed step a frame, round a square, never hurt for long and with all that the shop sells. What doesn't belong to
  // the run draws the same from here on.
  void Play(int steps) {
    Engine::Random::seed(1);
    RND::Instance() = {};
    constexpr Engine::Key WAYS[] = {Engine::Key::D, Engine::Key::W, Engine::Key::A, Engine::Key::S};
    for (int i = 0; i < steps; ++i) {
      const Engine::Key way = WAYS[i / 300 % 4];
      if (i % 300 == 0) Engine::Devices::press(way);
      if (i % 300 == 100) Engine::Devices::release(way);
      program.loop.Step(Engine::Clock::fixedStep);
      Heal();
      Shop();
    }
    for (const Engine::Key way : WAYS) Engine::Devices::release(way);
  }

  void Restore() {
    const Norvec::World* before = program.TryGetGame();
    Save::loadRun("run");
    while (program.TryGetGame() == before) program.loop.Step(Engine::Clock::fixedStep);
  }

  int StepsToLoss() {
    int steps = 0;
    for (; steps < 1000 && program.TryGetGame() && !program.GetGame().Get<WinState>().lost; ++steps)
      program.loop.Step(Engine::Clock::fixedStep);
    return steps;
  }

  Entity Creature() const { return program.GetGame().GetEntities().With<PlayerComponent>().AsSet()->GetEntities()[0]; }

  void Heal() const {
    program.GetGame().GetEntities().With<PlayerComponent, Health>().ForEach(
        [](Entity creature) { creature.Get<Health>().current.Set(creature.Get<Health>().max); });
  }

  void Shop() const {
    auto& shop = *Managers::WorldManager::GetWorldManager(Global::Worlds::GAME)->GetService<Systems::ShopManager>();
    if (!shop.IsOpen(ShopType::Shop) && !shop.IsOpen(ShopType::FreeSkills)) return;
    goShopping(shop, Taste::Plan);
    program.GetInput().Publish(BackCommandMessage{Global::UI::ScreenType::None});
  }

  // Who is where, and what comes next.
  std::multiset<std::string> Look() const {
    std::multiset<std::string> seen;
    Norvec::World& game = program.GetGame();
    game.ForEachEntity([&](Entity entity) {
      if (const auto* rules = entity.TryGet<RuleSetState>())
        seen.insert(fmt::format("{} spawned up to {}", rules->spawned, rules->lastUpdateTime));
      if (!entity.Has<Health>()) return;
      const glm::vec2 place = entity.Get<Position>().value, velocity = entity.Get<Velocity>().value;
      seen.insert(fmt::format("{} with {} at {} {}, going {} {}", Engine::enumName(entity.Get<UnitClass>()),
                              entity.Get<Health>().current.Get(), place.x, place.y, velocity.x, velocity.y));
    });
    seen.insert(fmt::format("time {}, chance {}, {} small boxes", game.Get<TimeComponent>().time.Get(),
                            RND(game.Get<RND>()).Next(1 << 30), game.Get<FreeSkillsItemChances>().fiveRandom.n.Get()));
    return seen;
  }

  // Saves, plays on, and then plays the same from the save.
  void ExpectSame(int steps) {
    Save::saveRun(program.GetInput(), "run");
    Play(steps);
    const auto expected = Look();
    Restore();
    Play(steps);
    std::vector<std::string> different;
    std::ranges::set_symmetric_difference(Look(), expected, std::back_inserter(different));
    EXPECT_THAT(different, testing::IsEmpty());
  }

  Engine::LogCapture log;
  Program program;
};

TEST_F(RestoredRunTest, GoesOnAsIfNothingHadBeen) {
  Engine::Random::seed(1);
  program.loop.Step(Engine::Clock::fixedStep / 2);  // frames stay clear of the moments at which steps fall due
  const RowId zombie = Database::Unit::Require("Zombie").GetId();
  for (int moment = 0; moment < 6; ++moment) {
    const bool isLate = moment == 5;  // more than two minutes, or a few seconds; and once more as long from there
    const int steps = isLate ? 6000 : 400;
    if (moment % 2 == 0) program.Begin(std::to_string(1 + moment / 2));
    Play(isLate ? 6400 : 601 + 200 * moment);
    program.GetGame().Publish(UnitSpawningMessage{{0, 100}, zombie, {TargetType::ENEMY}});  // is about to come
    program.GetGame().Get<FreeSkillsItemChances>().GetItemAmount();
    ExpectSame(steps);
    ASSERT_FALSE(HasFailure()) << "moment " << moment;
  }
}

TEST_F(RestoredRunTest, GoesOnInTheMidstOfABattle) {
  Engine::Random::seed(1);
  program.loop.Step(Engine::Clock::fixedStep / 2);
  program.Begin("19");
  for (const char* card : {"garlic", "winter coat", "egg", "chain reaction"})  // particles touch, helpers strike
    DataAccess::EntityFacade::GetSkill(program.GetGame(), card, 3, Creature(), 0);
  Play(2550);  // no key is held now, as none is after the save
  ExpectSame(1000);
}

// While somebody aims, the way of his charge is faint; once he comes, it is lit.
TEST_F(RestoredRunTest, WarningsGoOnAsTheyWere) {
  program.Begin("2");
  Play(20);
  program.GetGame().Publish(UnitSpawningMessage{Creature().Get<Position>().value + glm::vec2(100, 0),
                                                Database::Unit::Require("GreatMower").GetId(),
                                                {TargetType::ENEMY}});
  const auto film = [this](int steps) {
    std::vector<std::string> pictures;
    const auto rays = program.GetGame().GetEntities().With<PreparationType, Ray>().AsSet();
    for (int i = 0; i < steps; ++i) {
      for (const Entity ray : rays->GetEntities()) {
        const auto& picture = *ray.Get<SceneRef<Engine::SpriteRenderer>>().component;
        pictures.push_back(fmt::format("{}: {}, {:.0f} long", i, picture.sprite->address, picture.size.x));
      }
      program.loop.Step(Engine::Clock::fixedStep);
      Heal();
    }
    return pictures;
  };
  for (int steps = 0; steps < 500 && film(1).empty(); ++steps) {
  }
  film(15);
  Save::saveRun(program.GetInput(), "run");
  const std::vector<std::string> expected = film(60);
  EXPECT_GT(expected.size(), 50);
  Restore();
  EXPECT_EQ(film(60), expected);
}

TEST_F(RestoredRunTest, TheCreatureGoesOnDying) {
  Engine::Random::seed(1);
  program.loop.Step(Engine::Clock::fixedStep / 2);
  for (const int fallen : {10, 40}) {  // steps: before it explodes, and after
    program.Begin("1");
    Play(400);
    program.GetGame().GetEntities().With<PlayerComponent, Health>().ForEach(
        [](Entity creature) { creature.Get<Health>().current.Set(0); });
    for (int i = 0; i < fallen; ++i) program.loop.Step(Engine::Clock::fixedStep);
    Save::saveRun(program.GetInput(), "run");
    const int left = StepsToLoss();
    EXPECT_GT(left, 20);
    EXPECT_LT(left, 1000);
    program.GetInput().Publish(BackCommandMessage{Global::UI::ScreenType::None});  // from the results
    Restore();
    EXPECT_NEAR(StepsToLoss(), left, 1) << fallen;
  }
}

// Nobody goes on unarmed, so a card gives way to one that fights. What it brought has to go with it.
TEST_F(RestoredRunTest, WhatGivesWayNoLongerWorks) {
  program.Begin("1");
  for (const char* card : {"thick skin", "thick skin", "pebble"})
    DataAccess::EntityFacade::GetSkill(program.GetGame(), card, 1, Creature(), 0);
  auto& inventory =
      Managers::WorldManager::GetWorldManager(Worlds::GAME)->GetService<Systems::ShopManager>()->GetInventory();
  while (inventory.IsArmed())
    for (const Entity card : copyOf(inventory.GetRow()))
      if (card.Get<Skill>().name != "thick skin") inventory.MoveToStash(card);
  EXPECT_EQ(Creature().Get<Health>().max, 140);
  Save::saveRun(program.GetInput(), "run");
  Restore();
  EXPECT_EQ(Creature().Get<Health>().max, 120);
}

TEST_F(RestoredRunTest, GoesOnWithRowsThatWereRenamed) {
  program.Begin("1");
  DataAccess::EntityFacade::GetSkill(program.GetGame(), "boomerang", 1, Creature(), 0);
  Save::saveRun(program.GetInput(), "run");
  const auto rename = [](const std::string& from, const std::string& to) {
    for (Engine::Table* table : {Database::Skill::MetaDefault(), Database::Projectile::MetaDefault()})
      for (const Engine::Row* row : table->FindAll(from)) table->Rename(*row, to);
  };
  rename("boomerang", "returner");
  Restore();
  const auto flies = [shots = program.GetGame().GetEntities().With<Projectile, CreatedBy>().AsSet()] {
    return std::ranges::any_of(shots->GetEntities(), [](Entity shot) {
      const auto* skill = shot.Get<CreatedBy>().value.TryGet<Skill>();
      return skill && skill->name == "returner";
    });
  };
  for (int frame = 0; frame < 300 && !flies(); ++frame) program.loop.Step();
  EXPECT_TRUE(flies());
  rename("returner", "boomerang");
}

// Players have runs waiting that were saved with older names of types, rows and fields.
TEST_F(RestoredRunTest, AnEarlierVersionsRunGoesOn) {
  const auto& saves = Managers::WorldManager::Get<Save::SaveGameManager>(Worlds::ROOT);
  std::filesystem::create_directories(saves.GetPath("run").parent_path());
  copy_file("tests/app/EarlierRun.bin", saves.GetPath("run"));
  Restore();
  EXPECT_EQ(program.GetGame().Get<LevelInfo>().levelName, "2");
  std::vector<std::string> skills;
  program.GetGame().GetEntities().With<Skill, Equipped>().ForEach(
      [&](Entity skill) { skills.push_back(skill.Get<Skill>().name); });
  EXPECT_THAT(skills, testing::Contains("claw"));
  EXPECT_TRUE(Database::Effect::GetEntity("ice splinters")) << "the blizzard of such a run";
  program.Step(3);
  EXPECT_GT(program.GetGame().Get<TimeComponent>().time, 12);  // seconds; nine of them had been played
}

}  // namespace
}  // namespace App
