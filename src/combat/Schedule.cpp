#include "combat/Schedule.h"

#include "combat/AutoAimSystem.h"
#include "combat/TimerSystems.h"
#include "combat/damage/ApplyProcessedSystem.h"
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

void prepare(SystemList&) {
  // to come: PreparePayloadSystem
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

void unpack(SystemList&) {
  // to come: UnpackPayloadSystem
  // to come: UnpackMessageSystem
  // to come: UnpackDisableComponentSystem
  // to come: UnpackEnableComponentSystem
  // to come: UnpackRemoveComponentSystem
  // to come: UnpackSetComponentSystem
  // to come: CreateEffectSystem
}

void spreadAreas(SystemList&) {
  // to come: ExpandCircleAreaSystem
  // to come: ClonePayloadsSystem
}

void deliverDamage(SystemList& step) {
  // to come: ApplyDamageSystem
  step.Add<PushForceSystem>().Add<KnockAroundSystem>();
}

void knockBack(SystemList& step) { step.Add<ApplyKnockbackSystem>(); }

void hurt(SystemList&) {
  // to come: ArmorSystem
  // to come: IncomeDamageModifierSystem
  // to come: HealthSystem
}

void die(SystemList&) {
  // to come: DeathSystem, or VakarDeathSystem on the last level
}

void forgetTheDying(SystemList& step) { step.Add<TargetResetSystem>().Add<AccelerationTargetResetSystem>(); }

void aim(SystemList& step) { step.Add<AutoAimSystem>(); }

}  // namespace combat
