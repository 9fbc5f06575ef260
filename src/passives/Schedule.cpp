#include "passives/Schedule.h"

#include "passives/AnswerSystems.h"
#include "passives/BurstSystem.h"
#include "passives/ChargingSkillSystem.h"
#include "passives/DamageSystems.h"
#include "passives/HitSystems.h"
#include "passives/NativeAuraDamageSystem.h"
#include "passives/NeighbourSystems.h"
#include "passives/ShopSystems.h"
#include "passives/ShotSystems.h"
#include "passives/SkillBonusSystems.h"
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
      .Add<HealOnEnemyDeathBonusSkillSystem>()
      .Add<AddSkillToSummonSystem>()
      .Add<DamageBonusSkillSystem>()
      .Add<FireBurnBonusSkillSystem>()
      .Add<SummonDamageBonusSkillSystem>()
      .Add<BurningGroundBonusSkillSystem>()
      .Add<CooldownReduceBonusSkillSystem>()
      .Add<OnDropCollectionDamageBonusSkillSystem>()
      .Add<QualityBonusSkillSystem>()
      .Add<SummonQualityBonusSystem>()
      .Add<KillEnemiesOnVictorySkillSystem>()
      .Add<InventoryNeighboursBoosterSkillSystem>()
      .Add<StatBonusSkillController>();
}

void changeOutputs(SystemList& step) {
  step.Add<BurstSystem<Projectile>>()
      .Add<BurstSystem<Instant>>()
      .Add<DirectionShiftSystem<Projectile>>()
      .Add<DirectionShiftSystem<Instant>>()
      .Add<AdditionalProjectilesSystem>(Works::ByTags)
      .Add<AdditionalProjectilesSystem>(Works::OnParent)
      .Add<AdditionalProjectilesPrepareSystem>()
      .Add<MaxCollisionBonusSystem>()
      .Add<KnockbackSystem>()
      .Add<OutcomeDamageSkillSystem>();
}

void spreadDamage(SystemList& step) { step.Add<ChargingSkillSystem>().Add<SplashSystem>(); }

void onHits(SystemList& step) {
  step.Add<EvasionSkillSystem>()
      .Add<FireBurnsSystem>()
      .Add<SlowingSystem>()
      .Add<BurningGroundSystem>()
      .Add<StunSystem>()
      .Add<ReflectDamageSkillSystem>()
      .Add<FragilitySkillSystem>()
      .Add<DistanceDamageBonusSkillSystem>();
}

void onKnocks(SystemList& step) { step.Add<KnockAroundDamageSystem>(); }

void ricochet(SystemList& step) { step.Add<ProjectileRicochetSkillSystem>(); }

void protectTheDying(SystemList& step) { step.Add<ShieldOnDeathSkillSystem>(); }

void hurtAround(SystemList& step) { step.Add<NativeAuraDamageSystem>(); }

}  // namespace passives
