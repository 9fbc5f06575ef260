#pragma once
// How many units a run has, and a small display of it that developers switch on by "units tracker".

#include "data/CoreComponents.h"
#include "engine/canvas/Text.h"
#include "worlds/WorldManager.h"

namespace Data::Components {
struct ConsoleStatistics {
  int32_t killedAllyUnitsCounts{}, killedEnemyUnitsCount{}, activeUnitsCount{}, outOfRenderUnitsCount{},
      allUnitsCount{};
};
}  // namespace Data::Components

namespace DeveloperConsole {

// Counts the dead of every run as long as the subscription is kept.
Norvec::Subscription watchDeaths();
// As of now. The dead are only known while watchDeaths counts them.
Data::Components::ConsoleStatistics countUnits(Norvec::World& game);

// Three counters, each of which can be hidden. What is hidden costs nothing.
class ConsoleStatsTracker final : public Engine::Component {
 public:
  void On(Global::UI::TrackerCommand command);
  void Update() override;

 private:
  Engine::Ref<Engine::SceneObject> _panel;
  Engine::Ref<Engine::Text> _renderLabel, _activeLabel, _deadLabel;
  EDITOR(ConsoleStatsTracker, Component, _panel, _renderLabel, _activeLabel, _deadLabel)
};

}  // namespace DeveloperConsole
