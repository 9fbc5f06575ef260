#include "combat/Schedule.h"

#include "combat/TimerSystems.h"
#include "combat/damage/ApplyProcessedSystem.h"
#include "combat/damage/AreaSystems.h"
#include "combat/damage/DamageSystems.h"
#include "combat/damage/DeathSystem.h"
#include "combat/damage/UnpackCarriers.h"
#include "combat/damage/UnpackPayloadSystem.h"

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
  step.Add<ApplyDamageSystem>();
  // to come: PushForceSystem
  // to come: KnockAroundSystem
}

void knockBack(SystemList&) {
  // to come: ApplyKnockbackSystem
}

void hurt(SystemList& step) { step.Add<ArmorSystem>().Add<IncomeDamageModifierSystem>().Add<HealthSystem>(); }

void die(SystemList& step) {
  step.Add<DeathSystem>();  // to come: VakarDeathSystem in its place on the last level
}

void forgetTheDying(SystemList& step) { step.Add<TargetResetSystem>().Add<AccelerationTargetResetSystem>(); }

void aim(SystemList&) {
  // to come: AutoAimSystem
}

}  // namespace combat
