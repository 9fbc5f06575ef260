#include "session/spawning/EnemyCreator.h"

#include "assets/ContainerManager.h"
#include "assets/EntityFacade.h"
#include "core/RND.h"
#include "data/Drops.h"
#include "data/MovementContracts.h"
#include "data/SharedStates.h"
#include "data/Skills.h"
#include "database/Levels.h"
#include "engine/Log.h"
#include "session/RestoredViews.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {

using namespace Data::Components;
using DataAccess::AssetContainers::ContainerManager;
using Managers::WorldManager;
namespace EntityFacade = DataAccess::EntityFacade;

namespace {

// Ground units.
constexpr float CROWDED = 8, CLOSE = 5;  // between two new units
constexpr float SIDESTEP = 0.5f;
constexpr float PUSH_SPEED = 2;  // times the way

}  // namespace

void EnemyCreator::Start() {
  _game = WorldManager::SubscribeWorld(Worlds::GAME, [this](Norvec::World* game) { Watch(game); });
  // What is queued is spawned before the run is saved, since the queue isn't saved.
  _saving = WorldManager::GetWorld(Worlds::INPUT)->Subscribe<BeforeSaveMessage>([this](auto&) { LateUpdate(); });
}

void EnemyCreator::Watch(Norvec::World* game) {
  _world = game;
  _spawning.Dispose();
  _phases.Dispose();
  _spawnQueue.clear();
  if (!game) return;
  _level = &Database::Level::Require(game->Get<LevelInfo>().levelName);
  _spawning = game->Subscribe<UnitSpawningMessage>([this](const UnitSpawningMessage& message) { On(message); });
  // Enemies that were called in one life of the last boss must not come in the next.
  _phases = game->Subscribe<VakarPhaseMessage>([this](const auto&) { _spawnQueue.clear(); });
}

void EnemyCreator::On(const UnitSpawningMessage& message) {
  if (message.immediate) {
    Spawn(message, message.position, {0, 0});
  } else {
    _spawnQueue.push_back(message);
  }
}

void EnemyCreator::LateUpdate() {
  if (!_world || _spawnQueue.empty()) return;
  const std::vector wishes = std::exchange(_spawnQueue, {});
  for (size_t i = 0; i < wishes.size() && _world; ++i) {
    glm::vec2 position = wishes[i].position;
    const glm::vec2 pushTo = PushOf(std::span(wishes).first(i), position);
    Spawn(wishes[i], position, pushTo);
  }
}

glm::vec2 EnemyCreator::PushOf(std::span<const UnitSpawningMessage> before, glm::vec2& position) {
  auto& rnd = _world->Get<RND>();
  for (const UnitSpawningMessage& other : before) {
    const glm::vec2 way = position - other.position;
    const float distance = glm::length(way);
    if (distance == 0) {
      position += rnd.NextDirection() * SIDESTEP;
      return {0, 0};
    }
    if (distance < CROWDED) return distance > CLOSE ? way : way / distance * rnd.Next(CLOSE, 2 * CLOSE);
  }
  return {0, 0};
}

void EnemyCreator::Spawn(const UnitSpawningMessage& wish, glm::vec2 position, glm::vec2 pushTo) try {
  Database::Unit& row = Database::Unit::Require(wish.id);
  const auto& settings = ContainerManager::UnitSettings(row.unitClass());
  const Entity enemy = EntityFacade::GetUnit(*_world, row, wish.targetType, position, *settings._template);
  if (wish.winCondition && wish.targetType.TeamValue() != TargetType::PLAYER) enemy.Set<WinCondition>();
  if (wish.rulesetId != RowId{}) {
    const auto* rules = Database::GetRuleSetForLevel(*_level, wish.rulesetId);
    if (rules && rules->dropPool())
      enemy.Set(Components::Drops::Drops{rules->dropPool()->GetId(), rules->dropChance()});
  }
  if (pushTo != glm::vec2(0)) Push(enemy, pushTo);

  enemy.Get<ScenoComponent>().object->name += fmt::format(" {}", ++_count);
  Systems::showUnit(enemy, settings);
  if (wish.isBoss) enemy.Set<Boss>();
  _world->Publish(UnitSpawnedMessage{enemy});
} catch (const std::exception& error) {
  Engine::Log::exception(error);
}

void EnemyCreator::Push(Entity unit, glm::vec2 pushTo) {
  hold<Controlled>(unit, unit);
  unit.Set<Pushed>();
  unit.Set(Velocity{pushTo * PUSH_SPEED});
  unit.Set(Acceleration{-glm::dot(pushTo, pushTo), std::numeric_limits<float>::max()});
}

}  // namespace ScenoComponents
