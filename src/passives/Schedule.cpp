#include "passives/Schedule.h"

#include "passives/ChargingSkillSystem.h"
#include "passives/DamageSystems.h"
#include "passives/NativeAuraDamageSystem.h"
#include "passives/ShotSystems.h"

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
