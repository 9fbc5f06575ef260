#include "passives/Schedule.h"

#include "passives/AnswerSystems.h"
#include "passives/ChargingSkillSystem.h"
#include "passives/DamageSystems.h"
#include "passives/NativeAuraDamageSystem.h"
#include "passives/NeighbourSystems.h"
#include "passives/ShopSystems.h"
#include "passives/ShotSystems.h"
#include "passives/StatSystems.h"
#include "passives/UnlockSkillCreatorSystem.h"

namespace passives {

using namespace Systems;

void react(SystemList& systems) {
  systems.Add<StatBonusTriggeredSystem>()
      .Add<TriggeredSkillLevelSystem>()
      .Add<PerSessionBonusSystem>()
      .Add<LowHealthBonusSystem>()
      .Add<PickupBoostSystem>()
      .Add<PickupSkillsBonusSystem>()
      .Add<StartBonusSystem>()
      .Add<OnLevelUpBonusSystem>()
      .Add<UnlockSkillCreatorSystem>()
      .Add<ProjectileCollisionDamageIncreaseSystem>()
      .Add<SkillCostSystem>()
      .Add<SlotsBonusSystem>()
      .Add<ShopUpgradeDiscountSystem>()
      .Add<HealOnEnemyDeathBonusSkillSystem>();
  // to come: AddSkillToSummonSystem
  systems.Add<OnDropCollectionDamageBonusSkillSystem>()
      .Add<QualityBonusSkillSystem>()
      .Add<KillEnemiesOnVictorySkillSystem>()
      .Add<InventoryNeighboursBoosterSkillSystem>()
      .Add<StatBonusSkillController>();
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

void onKnocks(SystemList& step) { step.Add<KnockAroundDamageSystem>(); }

void ricochet(SystemList& step) { step.Add<ProjectileRicochetSkillSystem>(); }

void protectTheDying(SystemList& step) { step.Add<ShieldOnDeathSkillSystem>(); }

void hurtAround(SystemList& step) { step.Add<NativeAuraDamageSystem>(); }

}  // namespace passives
