#include "combat/Schedule.h"

#include "combat/AutoAimSystem.h"
#include "combat/TimerSystems.h"
#include "combat/damage/ApplyProcessedSystem.h"
#include "combat/damage/AreaSystems.h"
#include "combat/damage/DamageSystems.h"
#include "combat/damage/DeathSystem.h"
#include "combat/damage/UnpackCarriers.h"
#include "combat/damage/UnpackPayloadSystem.h"
#include "combat/damage/VakarDeathSystem.h"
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
#include "database/Levels.h"

namespace combat {

using namespace Systems;

void react(SystemList& systems) { systems.Add<ChargeSystem>().Add<BurningMeteoriteSystem>(); }

void passTime(SystemList& step) {
  step.Add<CooldownSystem>().Add<LifetimeSystem>().Add<ProjectileFizzleSystem>().Add<ProjectileCollisionResetSystem>();
}

void launch(SystemList& step) {
  step.Add<InstantSkillSystem>().Add<LaunchProjectileSystem>().Add<TraceParticlesSystem>().Add<ChainSystem>();
}

void prepare(SystemList& step) {
  step.Add<PreparePayloadSystem>().Add<EffectPreparationSystem>().Add<RayPreparationSystem>();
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
  step.Add<UnpackPayloadSystem>()
      .Add<UnpackMessageSystem>()
      .Add<UnpackDisableComponentSystem>()
      .Add<UnpackEnableComponentSystem>()
      .Add<UnpackRemoveComponentSystem>()
      .Add<UnpackSetComponentSystem>()
      .Add<CreateEffectSystem>();
}

void spreadAreas(SystemList& step) { step.Add<ExpandCircleAreaSystem>().Add<ClonePayloadsSystem>(); }

void deliverDamage(SystemList& step) { step.Add<ApplyDamageSystem>().Add<PushForceSystem>().Add<KnockAroundSystem>(); }

void knockBack(SystemList& step) { step.Add<ApplyKnockbackSystem>(); }

void hurt(SystemList& step) { step.Add<ArmorSystem>().Add<IncomeDamageModifierSystem>().Add<HealthSystem>(); }

void die(SystemList& step) {
  step.Add<SummonSystem>();
  const bool isLast = Database::IsLast(step.GetWorld().Get<LevelInfo>().levelName);
  isLast ? step.Add<VakarDeathSystem>() : step.Add<DeathSystem>();
  step.Add<HeldShotSystem>();
}

void forgetTheDying(SystemList& step) { step.Add<TargetResetSystem>().Add<AccelerationTargetResetSystem>(); }

void aim(SystemList& step) { step.Add<AutoAimSystem>(); }

}  // namespace combat
