#include "session/Schedule.h"

#include "data/Damage.h"
#include "session/DisposeSystem.h"
#include "session/DropSystems.h"
#include "session/ExperienceSystems.h"
#include "session/FightingTutorialSystem.h"
#include "session/RunSystems.h"
#include "session/SessionEnd.h"
#include "session/SharedStatesSystem.h"
#include "session/spawning/SpawnSystem.h"
#include "worlds/ComponentSystems.h"

namespace session {

using namespace Systems;

void markFighting(SystemList& step) { step.Add<FightingTutorialSystem>(); }

void spawn(SystemList& step) { step.Add<SpawnSystem>().Add<SimpleSpawnSystem>(); }

void collectDrops(SystemList& step) { step.Add<DropCollectionSystem>(); }

void reward(SystemList& step) { step.Add<DropSystem>().Add<CollectExperienceSystem>().Add<ExperienceSystem>(); }

void judge(SystemList& step) {
  step.Add<SessionEndedSystem>().Add<LossExplosionSystem>();
  if (step.GetWorld().Get<LevelType>() != LevelType::Survival) step.Add<VictorySystem>();
  step.Add<DeathStatisticsSystem>();
}

void dispose(SystemList& step) {
  step.Add<DisposeSystem>()
      .Add<SharedStatesSystem>()
      .Add<RemoveComponentSystem<AcceptsModifications, Filters<With<Processed, AcceptsModifications>>>>()
      .Add<RemoveComponentSystem<Payload, Filters<WhenRemoved<Payload>>>>();
}

void closeStep(SystemList& step) { step.Add<DisableComponentSystem<DamageAccumulator>>().Add<TimeSystem>(); }

}  // namespace session
