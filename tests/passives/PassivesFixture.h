#pragma once
// A player among all systems of passive skills that only listen, with skills made of rows of the test's own.

#include <fstream>

#include <gtest/gtest.h>

#include "assets/EntityFacade.h"
#include "core/RND.h"
#include "data/EntityExtensions.h"
#include "data/Messages.h"
#include "data/Persistence.h"
#include "data/Shop.h"
#include "data/Systems.h"
#include "database/Database.h"
#include "ecs/SystemList.h"
#include "passives/Schedule.h"
#include "session/SkillTagManager.h"
#include "worlds/WorldManager.h"

namespace Systems {

using namespace Data::Messages;
using Managers::WorldManager;

struct Builder final : WorldManager {
  explicit Builder(int slot) : WorldManager(slot) { Create(); }
  void ConstructSingletons() override {}
};

struct PassivesTest : testing::Test {
  PassivesTest() {
    root.GetWorld()->Set(Profile{});
    root.GetWorld()->Set<SkillTagManager>(std::make_shared<SkillTagManager>());
    game = std::make_unique<Builder>(Worlds::GAME);
    world = game->GetWorld();
    world->Set<RecordManager>(std::make_shared<RecordManager>());
    world->Set(RND{});
    world->Set(GameStatistics{.coins = 200});
    world->Set(WinState{});
    world->Set(Shop{.slots = 5, .pointsPerLevel = 4, .points = 7, .upgradeCost = 10, .sellCosts = {3, 6, 10}});
    systems = SystemList(*world, std::array{passives::react}).Take();
    player = world->CreateEntity();
    player.Set<Constructing>();
    player.Set(TargetType{TargetType::PLAYER});
    player.Set(PlayerComponent{.speed = 40, .experience = 50});
    player.Set(Health{100, 50});
    player.Set(Armor{10});
    player.Set(RVOAgent{30});
    player.Set(IncomeDamageModifier{});
    player.Set(ExperienceReceiver{.mult = 1});
  }
  ~PassivesTest() override {
    systems.clear();
    std::filesystem::remove_all(folder);
  }
  using Shop = Data::Components::Shopping::Shop;

  Entity Give(const std::string& row, int level = 1) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "Skill.json") << R"([{"name": "card", "quality": 2, "levels": [{}, {}, {}], )" + row + "}]";
    for (const auto& mistake : Database::Load(folder)) ADD_FAILURE() << row << mistake.ToText();
    Database::InitUnmanagedParameters();
    return DataAccess::EntityFacade::GetSkill(*world, "card", level, player, 0);
  }
  void Start() { player.Remove<Constructing>(); }
  Shop& GetShop() { return world->Get<Shop>(); }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("passives-{}", getpid());
  Builder root{Worlds::ROOT};
  std::unique_ptr<Builder> game;
  World* world = nullptr;
  std::vector<std::unique_ptr<ISystem>> systems;
  Entity player;
};

}  // namespace Systems
