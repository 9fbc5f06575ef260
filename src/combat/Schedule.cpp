#include "combat/Schedule.h"

#include "combat/TimerSystems.h"
#include "combat/damage/ApplyProcessedSystem.h"

namespace combat {

using namespace Systems;

void passTime(SystemList& step) {
  step.Add<CooldownSystem>().Add<LifetimeSystem>().Add<ProjectileCollisionResetSystem>();
}

void launch(SystemList&) {
  // to come: InstantSkillSystem
  // to come: LaunchProjectileSystem
  // to come: TraceParticlesSystem
  // to come: ChainSystem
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

void spreadWaves(SystemList&) {
  // to come: WaveParticlesSpawnSystem
}

void closePayloads(SystemList& step) { step.Add<ApplyProcessedSystem>(); }

void hit(SystemList&) {
  // to come: ProjectileFinishSystem
  // to come: FinishEffectSystem
  // to come: ProjectileLossTargetSystem
  // to come: CollisionPassSetupSystem
  // to come: ProjectileCollisionSystem
  // to come: RayDamageSystem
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

void deliverDamage(SystemList&) {
  // to come: ApplyDamageSystem
  // to come: PushForceSystem
  // to come: KnockAroundSystem
}

void knockBack(SystemList&) {
  // to come: ApplyKnockbackSystem
}

void hurt(SystemList&) {
  // to come: ArmorSystem
  // to come: IncomeDamageModifierSystem
  // to come: HealthSystem
}

void die(SystemList&) {
  // to come: DeathSystem, or VakarDeathSystem on the last level
}

void forgetTheDying(SystemList& step) { step.Add<TargetResetSystem>().Add<AccelerationTargetResetSystem>(); }

void aim(SystemList&) {
  // to come: AutoAimSystem
}

}  // namespace combat
