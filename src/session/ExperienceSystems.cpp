#include "session/ExperienceSystems.h"

#include "core/RND.h"
#include "data/Messages.h"
#include "session/DropSystems.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Managers::WorldManager;

Level levelOf(const ExperienceReceiver& curve, float experience) {
  const auto first = static_cast<float>(curve.firstLevel), delta = static_cast<float>(curve.delta);
  Level level;
  float threshold = first, span = first;
  while (experience >= threshold) {
    span = (first + static_cast<float>(level.number) * delta) *
           static_cast<float>(std::pow(static_cast<double>(curve.multiplier), level.number));
    ++level.number;
    if (!(threshold + span > threshold)) return level;  // the last level: there is no way on
    threshold += span;
  }
  level.percent = 1 - (threshold - experience) / span;
  return level;
}

CollectExperienceSystem::CollectExperienceSystem(World& world)
    : AEntitySetSystem(world),
      _receivers(world.GetEntities().With<ExperienceReceiver>().Without<Disposing>().SharedSet()) {}

void CollectExperienceSystem::Update(float, Entity unit) {
  if (_receivers.Count() == 0) return;
  auto& receiver = _receivers.GetEntities()[0].Get<ExperienceReceiver>();
  receiver.accumulated.Add(unit.Get<ExperienceProvider>().experience * receiver.mult);
}

ExperienceSystem::ExperienceSystem(World& world)
    : AEntitySetSystem(world), _obstacles(WorldManager::Get<IObstacleManager>(Worlds::ROOT)) {}

void ExperienceSystem::Update(float, Entity player) {
  auto& receiver = player.Get<ExperienceReceiver>();
  if (receiver.accumulated <= 0) return;
  auto& progress = player.Get<PlayerComponent>();
  const Level before = levelOf(receiver, progress.experience);
  progress.experience.Add(receiver.accumulated);
  receiver.accumulated.Set(0);
  const Level now = levelOf(receiver, progress.experience);
  receiver.percent.Set(now.percent);
  if (now.number > before.number) {
    progress.level.Add(now.number - before.number);
    Database::Drop& row = Database::Drop::Require("Shop LevelUp");
    for (int level = before.number; level < now.number; ++level)
      createPickup(_world, row, PlaceNear(player.Get<Position>().value, row), player);
    _world.Publish(Messages::NewLevelMessage{player, before.number, now.number});
  }
  player.NotifyChanged<ExperienceReceiver>();
}

// Whether there may be tall furniture before it, as seen by the player.
bool ExperienceSystem::IsHidden(glm::vec2 place) const {
  constexpr float HEIGHT = 40, STEP = 10;  // ground units
  for (float ahead = STEP; ahead <= HEIGHT; ahead += STEP)
    if (!_obstacles.CheckPosition(place - glm::vec2(0, ahead), TargetType::GROUND)) return true;
  return false;
}

// A free place within a short walk, in sight and away from other pickups if there is one.
glm::vec2 ExperienceSystem::PlaceNear(glm::vec2 centre, const Database::Drop& row) const {
  constexpr int TRIES = 50;
  constexpr float NEAREST = 90, FARTHEST = 150;
  RND& rnd = _world.Get<RND>();
  std::optional<glm::vec2> free;
  for (int i = 0; i < TRIES; ++i) {
    const glm::vec2 place = centre + rnd.NextDirection() * rnd.Next(NEAREST, FARTHEST);
    if (!_obstacles.CheckPosition(place, TargetType::GROUND)) continue;
    free = place;
    if (!isCrowded(row, place) && !IsHidden(place)) break;
  }
  return free ? *free : _obstacles.CorrectPosition({0, 0}, centre, TargetType::GROUND, false);
}

}  // namespace Systems
