#include "session/Schedule.h"

#include "data/Damage.h"
#include "session/DisposeSystem.h"
#include "session/FightingTutorialSystem.h"
#include "session/RunSystems.h"
#include "session/spawning/SpawnSystem.h"
#include "worlds/ComponentSystems.h"

namespace session {

using namespace Systems;

void markFighting(SystemList& step) { step.Add<FightingTutorialSystem>(); }

void spawn(SystemList& step) { step.Add<SpawnSystem>().Add<SimpleSpawnSystem>(); }

void collectDrops(SystemList&) {
  // to come: DropCollectionSystem
}

void reward(SystemList&) {
  // to come: DropSystem
  // to come: CollectExperienceSystem
  // to come: ExperienceSystem
}

void judge(SystemList& step) {
  // to come: LossSystem, or SessionEndedSystem on survival levels
  // to come: LossExplosionSystem
  // to come: VictorySystem, but not on survival levels
  step.Add<DeathStatisticsSystem>();
}

void dispose(SystemList& step) {
  step.Add<DisposeSystem>()
      .Add<RemoveComponentSystem<AcceptsModifications, Filters<With<Processed, AcceptsModifications>>>>()
      .Add<RemoveComponentSystem<Payload, Filters<WhenRemoved<Payload>>>>();
}

void closeStep(SystemList& step) { step.Add<DisableComponentSystem<DamageAccumulator>>().Add<TimeSystem>(); }

}  // namespace session
