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
#include "combat/skills/EffectSystems.h"
#include "combat/skills/ExecuteForeignSkillsSystem.h"
#include "combat/skills/PreparationSystems.h"
#include "combat/skills/RangeSystems.h"
#include "combat/skills/SkillSystems.h"
#include "combat/skills/SpecialAttacks.h"
#include "combat/skills/TriggeredSkills.h"

namespace combat {

using namespace Systems;

void react(SystemList& systems) { systems.Add<ChargeSystem>().Add<BurningMeteoriteSystem>().Add<SummonSystem>(); }

void passTime(SystemList& step) {
  step.Add<CooldownSystem>().Add<LifetimeSystem>().Add<ProjectileCollisionResetSystem>();
}

void launch(SystemList& step) {
  step.Add<InstantSkillSystem>().Add<LaunchProjectileSystem>().Add<TraceParticlesSystem>().Add<ChainSystem>();
}

void prepare(SystemList& step) {
  // to come: PreparePayloadSystem
  step.Add<EffectPreparationSystem>().Add<RayPreparationSystem>();
}

void checkRange(SystemList& step) { step.Add<OutOfRangeUnitSystem>().Add<OutOfRangeSkillSystem>(); }

void fireSkills(SystemList& step) {
  step.Add<FillAttacksSystem>()
      .Add<SkillExecutionSystem>()
      .Add<OnDropCollectedSkillSystem>()
      .Add<OnSkillActivationSkillSystem>()
      .Add<OnKillCounterSkillSystem>()
      .Add<ExecuteForeignSkillsSystem>();
}

void spreadWaves(SystemList& step) { step.Add<WaveParticlesSpawnSystem>(); }

void closePayloads(SystemList& step) { step.Add<ApplyProcessedSystem>(); }

void hit(SystemList& step) {
  step.Add<ProjectileFinishSystem>()
      .Add<FinishEffectSystem>()
      .Add<ProjectileLossTargetSystem>()
      .Add<CollisionPassSetupSystem>()
      .Add<ProjectileCollisionSystem>()
      .Add<RayDamageSystem>();
}

void unpack(SystemList& step) {
  // to come: UnpackPayloadSystem
  // to come: UnpackMessageSystem
  // to come: UnpackDisableComponentSystem
  // to come: UnpackEnableComponentSystem
  // to come: UnpackRemoveComponentSystem
  // to come: UnpackSetComponentSystem
  step.Add<CreateEffectSystem>();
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
