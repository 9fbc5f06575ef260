#include "combat/Schedule.h"

#include "combat/AutoAimSystem.h"
#include "combat/TimerSystems.h"
#include "combat/damage/ApplyProcessedSystem.h"
#include "combat/damage/AreaSystems.h"
#include "combat/damage/DamageSystems.h"
#include "combat/damage/DeathSystem.h"
#include "combat/damage/UnpackCarriers.h"
#include "combat/damage/UnpackPayloadSystem.h"
#include "combat/knocks/KnockSystems.h"
#include "combat/projectiles/CollisionSystems.h"
#include "combat/projectiles/FinishSystems.h"
#include "combat/projectiles/LaunchProjectileSystem.h"
#include "combat/projectiles/RaySystems.h"
#include "combat/projectiles/TraceSystems.h"

namespace combat {

using namespace Systems;

void passTime(SystemList& step) {
  step.Add<CooldownSystem>().Add<LifetimeSystem>().Add<ProjectileCollisionResetSystem>();
}

void launch(SystemList& step) {
  // to come: InstantSkillSystem
  step.Add<LaunchProjectileSystem>().Add<TraceParticlesSystem>().Add<ChainSystem>();
}

void prepare(SystemList& step) {
  step.Add<PreparePayloadSystem>();
  // to come: EffectPreparationSystem
  // to come: RayPreparationSystem
}

void checkRange(SystemList&) {
  // to come: OutOfRangeUnitSystem
  // to come: OutOfRangeSkillSystem
}

void fireSkills(SystemList&) {
  // to come: SkillExecutionSystem
  // to come: OnDropCollectedSkillSystem
  // to come: OnSkillActivationSkillSystem
  // to come: OnKillCounterSkillSystem
  // to come: ExecuteForeignSkillsSystem
}

void spreadWaves(SystemList& step) { step.Add<WaveParticlesSpawnSystem>(); }

void closePayloads(SystemList& step) { step.Add<ApplyProcessedSystem>(); }

void hit(SystemList& step) {
  step.Add<ProjectileFinishSystem>();
  // to come: FinishEffectSystem
  step.Add<ProjectileLossTargetSystem>();
  step.Add<CollisionPassSetupSystem>().Add<ProjectileCollisionSystem>().Add<RayDamageSystem>();
}

void unpack(SystemList& step) {
  step.Add<UnpackPayloadSystem>()
      .Add<UnpackMessageSystem>()
      .Add<UnpackDisableComponentSystem>()
      .Add<UnpackEnableComponentSystem>()
      .Add<UnpackRemoveComponentSystem>()
      .Add<UnpackSetComponentSystem>();
  // to come: CreateEffectSystem
}

void spreadAreas(SystemList& step) { step.Add<ExpandCircleAreaSystem>().Add<ClonePayloadsSystem>(); }

void deliverDamage(SystemList& step) {
  step.Add<ApplyDamageSystem>().Add<PushForceSystem>().Add<KnockAroundSystem>();
}

void knockBack(SystemList& step) { step.Add<ApplyKnockbackSystem>(); }

void hurt(SystemList& step) { step.Add<ArmorSystem>().Add<IncomeDamageModifierSystem>().Add<HealthSystem>(); }

void die(SystemList& step) {
  step.Add<DeathSystem>();  // to come: VakarDeathSystem in its place on the last level
}

void forgetTheDying(SystemList& step) { step.Add<TargetResetSystem>().Add<AccelerationTargetResetSystem>(); }

void aim(SystemList& step) { step.Add<AutoAimSystem>(); }

}  // namespace combat
