#include "passives/Schedule.h"

#include "passives/AnswerSystems.h"
#include "passives/BurstSystem.h"
#include "passives/ChargingSystem.h"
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
      .Add<HealOnEnemyDeathBonusSystem>()
      .Add<AddSkillToSummonSystem>()
      .Add<DamageBonusSystem>()
      .Add<FireBurnBonusSystem>()
      .Add<SummonDamageBonusSystem>()
      .Add<BurningGroundBonusSystem>()
      .Add<CooldownReduceBonusSystem>()
      .Add<OnDropCollectionDamageBonusSystem>()
      .Add<QualityBonusSystem>()
      .Add<SummonQualityBonusSystem>()
      .Add<KillEnemiesOnVictorySystem>()
      .Add<InventoryNeighboursBoosterSystem>()
      .Add<StatBonusSystem>();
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
      .Add<ChargingSystem>()
      .Add<KnockbackSystem>()
      .Add<OutcomeDamageSystem>();
}

void spreadDamage(SystemList& step) { step.Add<SplashSystem>(); }

void onHits(SystemList& step) {
  step.Add<EvasionSystem>()
      .Add<FireBurnsSystem>()
      .Add<SlowingSystem>()
      .Add<BurningGroundSystem>()
      .Add<StunSystem>()
      .Add<ReflectDamageSystem>()
      .Add<FragilitySystem>()
      .Add<DistanceDamageBonusSystem>();
}

void onKnocks(SystemList& step) { step.Add<KnockAroundDamageSystem>(); }

void ricochet(SystemList& step) { step.Add<ProjectileRicochetSystem>(); }

void protectTheDying(SystemList& step) { step.Add<ShieldOnDeathSystem>(); }

void hurtAround(SystemList& step) { step.Add<NativeAuraDamageSystem>(); }

}  // namespace passives
