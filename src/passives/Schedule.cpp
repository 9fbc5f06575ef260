#include "passives/Schedule.h"

#include "passives/NativeAuraDamageSystem.h"

namespace passives {

using namespace Systems;

void react(SystemList&) {
  // to come: MoneyTriggeredBonusSystem
  // to come: HealthTriggeredBonusSystem
  // to come: ArmorTriggeredBonusSystem
  // to come: DropChanceTriggeredBonusSystem
  // to come: ExperienceTriggeredBonusSystem
  // to come: ArmorGrowSkillLevelSystem
  // to come: HealthGrowSkillLevelSystem
  // to come: DropChanceSkillLevelSystem
  // to come: MoneyGrowSkillLevelSystem
  // to come: ExperienceSkillLevelSystem
  // to come: ExperienceBonusSystem
  // to come: MoneyBonusSystem
  // to come: LowHealthDefenceSystem
  // to come: LowHealthArmorSystem
  // to come: LowHealthDropChanceSystem
  // to come: LowHealthExperienceSystem
  // to come: LowHealthMoneySystem
  // to come: LowHealthMoveSpeedSystem
  // to come: LowHealthDamageSystem
  // to come: HealPickupBoostSystem
  // to come: CoinsPickupBoostSystem
  // to come: SpeedPickupBoostSystem
  // to come: ShieldPickupBoostSystem
  // to come: ExplosionPickupBoostSystem
  // to come: PickupSkillsBonusSystem
  // to come: StartMoneyBonusSystem
  // to come: StartExperienceBonusSystem
  // to come: MoneyOnLevelUpBonusSystem
  // to come: HealthOnLevelUpBonusSystem
  // to come: MaxHealthOnLevelUpBonusSystem
  // to come: SpeedOnLevelUpBonusSystem
  // to come: TagCountSystem
  // to come: UnlockContainerSyncSystem
  // to come: UnlockSkillCreatorSystem
  // to come: ProjectileCollisionDamageIncreaseSystem
  // to come: SkillCostSystem
  // to come: SlotsBonusSystem
  // to come: ShopUpgradeDiscountSystem
  // to come: HealOnEnemyDeathBonusSkillSystem
  // to come: AddSkillToSummonSystem
  // to come: OnDropCollectionDamageBonusSkillSystem
  // to come: QualityBonusSkillSystem
  // to come: KillEnemiesOnVictorySkillSystem, but not on survival levels
  // to come: CooldownBonusSkillSystem
  // to come: AttackBonusSkillSystem
}

void changeOutputs(SystemList&) {
  // to come: BurstSystem<Projectile>
  // to come: BurstSystem<Instant>
  // to come: DirectionShiftSystem<Projectile>
  // to come: DirectionShiftSystem<Instant>
  // to come: AdditionalProjectilesSystem for TriggeredBy, then for WorksOnParent
  // to come: AdditionalProjectilesPrepareSystem
  // to come: MaxCollisionBonusSystem
  // to come: DamageBonusSkillSystem
  // to come: FireBurnBonusSkillSystem
  // to come: SummonDamageBonusSkillSystem
  // to come: BurningGroundBonusSkillSystem
  // to come: CooldownReduceBonusSkillSystem
  // to come: KnockbackSystem
  // to come: OutcomeDamageSkillSystem
}

void spreadDamage(SystemList&) {
  // to come: ChargingSkillSystem
  // to come: SplashSystem
}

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

void ricochet(SystemList&) {
  // to come: ProjectileRicochetSkillSystem
}

void protectTheDying(SystemList&) {
  // to come: ShieldOnDeathSkillSystem
}

void hurtAround(SystemList& step) { step.Add<NativeAuraDamageSystem>(); }

}  // namespace passives
