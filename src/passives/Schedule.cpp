#include "passives/Schedule.h"

#include "passives/ChargingSkillSystem.h"
#include "passives/DamageSystems.h"
#include "passives/NativeAuraDamageSystem.h"
#include "passives/ShopSystems.h"
#include "passives/ShotSystems.h"
#include "passives/StatSystems.h"

namespace passives {

using namespace Systems;

void react(SystemList& systems) {
  systems.Add<StatBonusTriggeredSystem>()
      .Add<TriggeredSkillLevelSystem>()
      .Add<PerSessionBonusSystem>()
      .Add<LowHealthBonusSystem>();
  // to come: HealPickupBoostSystem
  // to come: CoinsPickupBoostSystem
  // to come: SpeedPickupBoostSystem
  // to come: ShieldPickupBoostSystem
  // to come: ExplosionPickupBoostSystem
  // to come: PickupSkillsBonusSystem
  systems.Add<StartBonusSystem>().Add<OnLevelUpBonusSystem>();
  // to come: TagCountSystem
  // to come: UnlockContainerSyncSystem
  // to come: UnlockSkillCreatorSystem
  // to come: ProjectileCollisionDamageIncreaseSystem
  systems.Add<SkillCostSystem>().Add<SlotsBonusSystem>().Add<ShopUpgradeDiscountSystem>();
  // to come: HealOnEnemyDeathBonusSkillSystem
  // to come: AddSkillToSummonSystem
  // to come: OnDropCollectionDamageBonusSkillSystem
  // to come: QualityBonusSkillSystem
  // to come: KillEnemiesOnVictorySkillSystem, but not on survival levels
  // to come: CooldownBonusSkillSystem
  // to come: AttackBonusSkillSystem
  systems.Add<StatBonusSystem>();
}

void changeOutputs(SystemList& step) {
  // to come: BurstSystem<Projectile>
  // to come: BurstSystem<Instant>
  step.Add<DirectionShiftSystem<Projectile>>()
      .Add<DirectionShiftSystem<Instant>>()
      .Add<AdditionalProjectilesSystem>(Works::ByTags)
      .Add<AdditionalProjectilesSystem>(Works::OnParent)
      .Add<AdditionalProjectilesPrepareSystem>()
      .Add<MaxCollisionBonusSystem>();
  // to come: DamageBonusSkillSystem
  // to come: FireBurnBonusSkillSystem
  // to come: SummonDamageBonusSkillSystem
  // to come: BurningGroundBonusSkillSystem
  // to come: CooldownReduceBonusSkillSystem
  step.Add<KnockbackSystem>().Add<OutcomeDamageSkillSystem>();
}

void spreadDamage(SystemList& step) { step.Add<ChargingSkillSystem>().Add<SplashSystem>(); }

void onHits(SystemList&) {
  // to come: EvasionSkillSystem
  // to come: FireBurnsSystem
  // to come: SlowingSystem
  // to come: BurningGroundSystem
  // to come: StunSystem
  // to come: ReflectDamageSkillSystem
  // to come: FragilitySkillSystem
  // to come: DistanceDamageBonusSkillSystem
}

void onKnocks(SystemList&) {
  // to come: KnockAroundDamageSystem
}

void ricochet(SystemList& step) { step.Add<ProjectileRicochetSkillSystem>(); }

void protectTheDying(SystemList&) {
  // to come: ShieldOnDeathSkillSystem
}

void hurtAround(SystemList& step) { step.Add<NativeAuraDamageSystem>(); }

}  // namespace passives
