#pragma once
// Passive skills that make their owner stronger: always, with each matching skill, with each level, or in need.

#include "data/Messages.h"
#include "passives/Bonuses.h"

namespace Systems {

// Always. With the trigger tag `Summon` it is for all that the owner's skills have summoned, in place of the owner.
class StatBonusSystem final : public AStatBonusSystem<Database::STATS_OF_BONUS> {
 public:
  using Query = Filters<With<Untriggered>, AStatBonusSystem::Query>;
  explicit StatBonusSystem(World& world);

 private:
  void Add(Entity passive) override;
  void Remove(Entity passive) override;
  void OnSummoned(Entity unit);
  template <class Action>
  void ForEachUnit(Entity passive, const Action& action) const;

  std::unique_ptr<EntitySet> _summons;
  Subscription _summoned;
};

// Adds its bonus once for each skill in play that has all its trigger tags, whoever owns that skill.
class StatBonusTriggeredSystem final : public AStatBonusSystem<Database::STATS_BY_SKILLS> {
 public:
  using Query = Filters<With<TriggeredBy<SkillType>>, Without<PerSkillLevel, Untriggered>, AStatBonusSystem::Query>;
  explicit StatBonusTriggeredSystem(World& world);

 private:
  void Add(Entity passive) override;
  void Remove(Entity passive) override;
  void Renew(Entity skill);

  EntitySet& _skills;
  std::array<Subscription, 2> _changes;
};

// Each new skill of the owner's, from a level on, makes him stronger for good; one of a higher level does more.
// Mechanic::PerSkillLevelBonus
class TriggeredSkillLevelSystem final : public AStatBonusSystem<Database::STATS_BY_SKILL_LEVELS> {
 public:
  using Query = Filters<With<PerSkillLevel>, Without<Untriggered>, AStatBonusSystem::Query>;
  using AStatBonusSystem::AStatBonusSystem;
  void Init() override;

 private:
  void Add(Entity) override {}
  void OnNewSkill(Entity skill);

  std::unique_ptr<EntitySet> _skills;
  Subscription _newSkill;
};

// For good, each time the owner gains a level.
// Mechanic::PerLevelBonus
class OnLevelUpBonusSystem final : public AStatBonusSystem<Database::STATS_BY_LEVELS> {
 public:
  using Query = Filters<With<PerLevel>, AStatBonusSystem::Query>;
  explicit OnLevelUpBonusSystem(World& world);

 private:
  void Add(Entity) override {}
  void Apply(Entity passive, Entity owner);

  Subscription _levelUp;
};

// A unit that has had a skill for times of low health.
struct MindsHealth {
  ECS(1, 4096)
};

// While the owner's health is at or below a share of its maximum.
// Mechanic::LowHpBoost
class LowHealthBonusSystem final : public AStatBonusSystem<Database::STATS_IN_NEED> {
 public:
  using Query = Filters<With<LowHpBoost>, AStatBonusSystem::Query>;
  explicit LowHealthBonusSystem(World& world);

 private:
  void Add(Entity passive) override;
  void Remove(Entity passive) override;
  void OnHealth(Entity unit);
  void Switch(Entity passive, Entity unit, bool isOn);
  void OnSkill(Entity skill, bool isInPlay);

  std::unique_ptr<EntitySet> _hurt;  // units with such skills whose health has just changed
  EntityMultiMap<Owner>& _skills;
  std::array<Subscription, 3> _changes;
};

}  // namespace Systems
