#pragma once
// What cards are worth, and passive skills that make the shop better or a run's beginning and end richer.

#include "data/Persistence.h"
#include "data/Shop.h"
#include "data/Skills.h"
#include "passives/Bonuses.h"

namespace Systems {

// Prices each new card of the player's. Savings are worth more from the next visit to the shop on.
// Mechanic::Savings
class SkillCostSystem final : public AStandingBonusSystem {
 public:
  using Query = Filters<With<Skill, Cost>, Without<ChildSkill, Hidden, Constructing, Disposing>>;
  explicit SkillCostSystem(World& world);

 private:
  void Add(Entity skill) override;

  EntitySet& _savings;
  Subscription _opened;
};

// Each level of the shop is cheaper.
// Mechanic::Discounts
class ShopUpgradeDiscountSystem final : public AStandingBonusSystem {
 public:
  using Query = Filters<With<Bonus, Discount>, InPlay, NoCache>;
  using AStandingBonusSystem::AStandingBonusSystem;

 private:
  void Describe(EntityQueryBuilder& query) override;
  void Add(Entity passive) override;
  void Remove(Entity passive) override;
};

// More cards work at once.
// Mechanic::ShopSlotsBonus
class SlotsBonusSystem final : public AStandingBonusSystem {
 public:
  using Query =
      Filters<WithEither<Equipped, Hidden>, With<Bonus, SlotsBonus>, Without<Stashed, Constructing, Disposing>>;
  using AStandingBonusSystem::AStandingBonusSystem;

 private:
  void Add(Entity passive) override;
  void Remove(Entity passive) override;
};

// A run begins with points for the shop or with experience. Such a skill is spent with that.
class StartBonusSystem final : public AStatBonusSystem<Database::STATS_AT_START> {
 public:
  using Query = Filters<With<StartBonus>, AStatBonusSystem::Query>;
  explicit StartBonusSystem(World& world);

 private:
  void Add(Entity) override {}
  void OnStart(Entity player);
  void Apply(Entity passive, Entity player);

  std::unique_ptr<EntitySet> _players;
  Subscription _started;
};

// A run ends with more coins, or with a better reward.
class PerSessionBonusSystem final : public AStatBonusSystem<Database::STATS_AT_END> {
 public:
  using Query = Filters<With<PerSessionBonus>, AStatBonusSystem::Query>;
  explicit PerSessionBonusSystem(World& world);

 private:
  void Add(Entity) override {}
  void OnEnd();

  std::array<Subscription, 2> _ends;
};

}  // namespace Systems
