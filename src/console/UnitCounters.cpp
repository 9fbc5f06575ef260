/*
 * Keeps the unit statistics of a run and shows them on a developer's panel. Deaths are added as
 * they happen to the ConsoleStatistics stored in the game world, while the other figures are
 * counted afresh from the entities at each call of countUnits. The panel takes commands through On
 * and rewrites its texts in Update.
 */
#include "console/UnitCounters.h"

#include "data/TargetType.h"
#include "ecs/EntityContainers.h"

namespace DeveloperConsole {

using namespace Data;
using namespace Data::Components;
using Global::UI::TrackerCommand;

Norvec::Subscription watchDeaths() {
  return Managers::WorldManager::SubscribeWorld(Global::Worlds::GAME, [](Norvec::World* game) {
    if (!game) return;
    // Set only when absent, so that a second subscription to the same world doesn't put the kill
    // counts back to 0.
    if (!game->Has<ConsoleStatistics>()) game->Set<ConsoleStatistics>();
    game->Keep(game->SubscribeEntityComponentAdded<Dying>([game](Norvec::Entity unit, Dying&) {
      if (!unit.Has<UnitClass>() || !unit.Has<TargetType>()) return;
      auto& statistics = game->Get<ConsoleStatistics>();
      const uint32_t team = unit.Get<TargetType>().TeamValue();
      if (team == TargetType::ENEMY) ++statistics.killedEnemyUnitsCount;
      if (team == TargetType::PLAYER) ++statistics.killedAllyUnitsCounts;
    }));
  });
}

ConsoleStatistics countUnits(Norvec::World& game) {
  // Works on a copy. Only the kill counts are written to the stored one, so the other three start
  // from 0 at each call. With 10 units, 2 of them dying and 3 out of view, it gives 10 in all, 8
  // active and 3 out of render.
  const auto* counted = game.TryGet<ConsoleStatistics>();
  ConsoleStatistics statistics = counted ? *counted : ConsoleStatistics{};
  game.GetEntities().With<Health, UnitClass>().Without<Disposing>().ForEach([&](Norvec::Entity unit) {
    ++statistics.allUnitsCount;
    statistics.activeUnitsCount += !unit.IsEnabled<Dying>();
    statistics.outOfRenderUnitsCount += unit.IsEnabled<OutOfView>();
  });
  return statistics;
}

void ConsoleStatsTracker::On(TrackerCommand command) {
  if (command == TrackerCommand::ToggleVisibility) return _panel->SetActive(!_panel->IsActive());
  // While the panel is hidden, commands for its counters are dropped.
  if (!_panel->IsActive()) return;
  const std::pair<TrackerCommand, Engine::Text*> counters[] = {
      {TrackerCommand::ToggleRenderedUnitsCounter, _renderLabel.Get()},
      {TrackerCommand::ToggleActiveUnitsCounter, _activeLabel.Get()},
      {TrackerCommand::ToggleDeadUnitsCounter, _deadLabel.Get()}};
  for (const auto& [toggle, label] : counters)
    if (toggle == command) label->GetObject().SetActive(!label->GetObject().IsActive());
}

void ConsoleStatsTracker::Update() {
  auto* game = Managers::WorldManager::GetWorld(Global::Worlds::GAME);
  if (!game || !_panel->IsActive()) return;
  const ConsoleStatistics counts = countUnits(*game);
  _renderLabel->SetText(fmt::format("Units Render In/Out - {}/{}", counts.allUnitsCount - counts.outOfRenderUnitsCount,
                                    counts.outOfRenderUnitsCount));
  _activeLabel->SetText(fmt::format("Units Alive - {}", counts.activeUnitsCount));
  _deadLabel->SetText(
      fmt::format("Units Dead Enemy/Ally - {}/{}", counts.killedEnemyUnitsCount, counts.killedAllyUnitsCounts));
}

}  // namespace DeveloperConsole
