#pragma once
// Passive skills that make certain other skills of their owner stronger: those of one quality, those that pickups fire,
// and the cards beside them.

#include "data/Messages.h"
#include "data/Visuals.h"
#include "passives/SkillBonusSystems.h"

namespace Systems {

// With the fires that they bring.
class QualityBonusSystem final : public ASkillBonusSystem {
 public:
  using Query = Filters<With<Bonus, Owner, QualityBonus>, InPlay>;
  explicit QualityBonusSystem(World& world);

 private:
  bool IsFor(Entity passive, Entity skill) const override;
  void Bend(Entity skill, Entity passive) override;
  void Unbend(Entity skill, Entity passive) override;

  EntityMultiMap<ChildSkill>& _children;
};

// Also those whom a card of that quality summons.
class SummonQualityBonusSystem final : public ASummonDamageSystem {
 public:
  using Query = QualityBonusSystem::Query;
  using ASummonDamageSystem::ASummonDamageSystem;

 private:
  bool IsFor(Entity passive, Entity summoner) const override;
};

// What makes explosive pickups stronger is also for the skills that a flower or a phone fires.
// Mechanic::PickupsBoostBonus
class PickupSkillsBonusSystem final : public ASkillDamageSystem {
 public:
  using Query = Filters<With<Bonus, Owner, PickupsBoost, PickupType>, InPlay>;
  explicit PickupSkillsBonusSystem(World& world);

 private:
  bool IsFor(Entity passive, Entity skill) const override;
};

// The cards right before and after it hurt more, or cool down sooner.
class InventoryNeighboursBoosterSystem final : public AStandingBonusSystem {
 public:
  using Query = Filters<WithEither<Marker<Attack>, Marker<Cooldown>>,
                        With<InventoryNeighboursBooster, Bonus, Owner, SortingOrder>, InPlay>;
  explicit InventoryNeighboursBoosterSystem(World& world);

 private:
  void Add(Entity) override { Renew(); }
  void Remove(Entity booster) override;
  void Renew();

  std::unique_ptr<EntitySet> _cards;
  EntityMultiMap<ChildSkill>& _children;
  Subscription _reordered, _joined;  // the row hears of a new card, and tells its new order, before this does
};

}  // namespace Systems
