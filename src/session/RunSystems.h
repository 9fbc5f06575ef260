#pragma once
// The clock of a run, and its record of kills.

#include "data/Persistence.h"
#include "data/Skills.h"
#include "data/Systems.h"
#include "database/Tables.h"

namespace Systems {

class TimeSystem final : public AComponentSystem<TimeComponent> {
 public:
  using AComponentSystem::AComponentSystem;

 protected:
  void Update(float dt, TimeComponent& time) override;
};

// Counts the enemies that die, by their row, and what they are worth between runs.
class DeathStatisticsSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<RowId, TargetType>, WhenAdded<Dying>>;
  explicit DeathStatisticsSystem(World& world);

 protected:
  void Update(float dt, Entity unit) override;

 private:
  float MetaExperienceOf(RowId unitId);

  const Database::Level& _level;
  EntitySet& _playerSet;
  std::map<RowId, float> _metaXpPacks;  // by unit
};

}  // namespace Systems
