#include "session/RunSystems.h"

#include "database/Levels.h"

namespace Systems {

void TimeSystem::Update(float dt, TimeComponent& time) {
  if (dt <= 0) return;
  // Steps are counted: sums of so small floats go wrong after some hours.
  const double before = time.time, steps = std::round(before / dt) + 1;
  time.time.Set(static_cast<float>(steps * dt));
  if (time.tracking && std::floor(time.time) > std::floor(before)) _world.NotifyChanged<TimeComponent>();
}

DeathStatisticsSystem::DeathStatisticsSystem(World& world)
    : AEntitySetSystem(world),
      _level(Database::Level::Require(world.Get<LevelInfo>().levelName)),
      _playerSet(world.GetEntities().With<PlayerComponent>().SharedSet()) {}

void DeathStatisticsSystem::Update(float, Entity unit) {
  if (unit.Get<TargetType>().TeamValue() != TargetType::ENEMY) return;
  const RowId id = unit.Get<RowId>();
  auto& statistics = _world.Get<GameStatistics>();
  ++statistics.killCountsByClass[id];
  if (unit.Has<WinCondition>()) statistics.bossID = id;
  if (_playerSet.Count() == 0) return;
  const float experience = MetaExperienceOf(id);
  if (experience == 0) return;
  statistics.xp += experience * _playerSet.GetEntities()[0].Get<PlayerComponent>().metaExperienceMult;
  _world.NotifyChanged<GameStatistics>();
}

float DeathStatisticsSystem::MetaExperienceOf(RowId unitId) {
  const auto [found, isNew] = _metaXpPacks.try_emplace(unitId, 0);
  if (isNew)
    if (const auto* pack = Database::TryGetPackForUnit(_level, unitId)) found->second = pack->metaExperience();
  return found->second;
}

}  // namespace Systems
