#include "app/GameSchedule.h"

#include "data/Damage.h"
#include "hud/HPBars.h"
#include "movement/CrowdSystems.h"
#include "movement/InputSystems.h"
#include "movement/MotionSystems.h"
#include "movement/PositionSystems.h"
#include "session/ComponentSystems.h"
#include "session/DisposeSystem.h"
#include "session/DropSystems.h"
#include "session/ExperienceSystems.h"
#include "session/HealthCameraShakeSystem.h"
#include "session/RunSystems.h"
#include "session/SessionEnd.h"
#include "session/SpawnSystem.h"
#include "session/TimerSystems.h"
#include "statuses/NativeAuraDamageSystem.h"
#include "views/AnimationSystem.h"
#include "views/SpriteAnimation.h"
#include "views/WindowSystems.h"

namespace App::GameSchedule {

using namespace ::Systems;
using namespace ::Systems::Animation;
using namespace Data::Components;
using Norvec::Filters;
using Norvec::WhenRemoved;
using Norvec::With;

namespace {

// Makes systems one after another.
class List {
 public:
  explicit List(Norvec::World& world) : _world(world) {}

  template <class T, class... A>
  List& Add(A&&... arguments) {
    _systems.push_back(Norvec::Make<T>(_world, std::forward<A>(arguments)...));
    return *this;
  }
  operator Systems() { return std::move(_systems); }

 private:
  Norvec::World& _world;
  Systems _systems;
};

}  // namespace

Systems reactive(Norvec::World&) { return {}; }

Systems everyFrame(Norvec::World& world) {
  return List(world)
      .Add<OutOfViewSystem>()
      .Add<AnimationSystem>()
      .Add<ApplyPositionStraightSystem>()
      .Add<ApplyPositionLerpSystem>()
      .Add<HUDAnimationSystem>()
      .Add<DrawHPBarSystem>();
}

Systems everyStep(Norvec::World& world) {
  return List(world)
      // Views take a step, and things remember where they stand.
      .Add<AnimationSetSystem>()
      .Add<SimpleAnimationSystem>(true)
      .Add<NoRenderAnimationSystem>()
      .Add<FightingTutorialSystem>()
      .Add<HPBarSystem>()
      .Add<SavePositionSystem>()
      .Add<CooldownSystem>()
      .Add<LifetimeSystem>()
      .Add<ProjectileCollisionResetSystem>()
      .Add<NpcLineOfSightInputSystem>()
      // Waves and payloads.
      .Add<ApplyProcessedSystem>()
      .Add<SpawnSystem>()
      .Add<SimpleSpawnSystem>()
      .Add<DropCollectionSystem>()
      // Who was hurt, who died, and what is over.
      .Add<HealthCameraShakeSystem>("player_damage")
      .Add<DropSystem>()
      .Add<CollectExperienceSystem>()
      .Add<ExperienceSystem>()
      .Add<TargetResetSystem>()
      .Add<AccelerationTargetResetSystem>()
      .Add<LossSystem>()
      .Add<LossExplosionSystem>()
      .Add<VictorySystem>()
      .Add<DeathStatisticsSystem>()
      .Add<DisposeSystem>()
      .Add<RemoveComponentSystem<AcceptsModifications, Filters<With<Processed, AcceptsModifications>>>>()
      .Add<RemoveComponentSystem<Payload, Filters<WhenRemoved<Payload>>>>()
      // Everybody moves.
      .Add<PlayerVelocityInputSystem>()
      .Add<RvoOpenSystem>()
      .Add<DisabledRvoSystem>()
      .Add<RVOSystem>()
      .Add<FollowTargetSystem>()
      .Add<ApplyAccelerationSystem>()
      .Add<VerticalAccelerationSystem>()
      .Add<BounceSystem>()
      .Add<ApplyTrajectorySystem>()
      .Add<RemoveComponentSystem<WallHit>>()
      .Add<ApplyVelocitySystem>()
      .Add<ApplyUncontrolledCollisionalAgentVelocitySystem>()
      .Add<ApplyControlledCollisionalAgentVelocitySystem>()
      .Add<ApplyCollisionalAgentPositionSystem>()
      .Add<FollowSightSystem>()
      .Add<FlowFieldSystem>()
      .Add<PlayerLineOfSightInputSystem>()
      .Add<RotationByVelocity>()
      .Add<RotationVerticalVelocity>()
      .Add<NoRvoSystem>()
      .Add<RvoCloseSystem>()
      // The step is over.
      .Add<NativeAuraDamageSystem>()
      .Add<DisableComponentSystem<DamageAccumulator>>()
      .Add<TimeSystem>();
}

}  // namespace App::GameSchedule
