#include "movement/Schedule.h"

#include "movement/CrowdSystems.h"
#include "movement/InputSystems.h"
#include "movement/MotionSystems.h"
#include "movement/NoRvoSystem.h"
#include "movement/PositionSystems.h"
#include "worlds/ComponentSystems.h"

namespace movement {

using namespace Systems;

void placeViews(SystemList& step) { step.Add<ApplyPositionStraightSystem>().Add<ApplyPositionLerpSystem>(); }

void rememberPlaces(SystemList& step) { step.Add<SavePositionSystem>(); }

void aimEnemies(SystemList& step) { step.Add<NpcLineOfSightInputSystem>(); }

void move(SystemList& step) {
  step.Add<PlayerVelocityInputSystem>()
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
      .Add<PlayerLineOfSightInputSystem>();
}

void turn(SystemList& step) {
  step.Add<RotationByVelocity>().Add<RotationVerticalVelocity>().Add<NoRvoSystem>().Add<RvoCloseSystem>();
}

}  // namespace movement
