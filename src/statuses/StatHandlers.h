#pragma once
// Statuses that bend numbers of their unit, or of its skills. Each modifier has its status as the source, so whatever
// ends takes back exactly what it brought. A merged status keeps the change with which it began.

#include "statuses/StatusSystem.h"

namespace Systems {

struct StatChange {
  float value;
  bool percentage;
};
using StatChangeOf = StatChange (*)(Entity status);

template <class T>
StatChange changeOf(Entity status) {
  const T& data = status.Get<T>();
  return {data.value, data.percentage};
}

// The speed at which a unit walks: the player's is a number of its own.
void modifySpeed(Entity unit, ModifierType type, float value, Entity source);
void unmodifySpeed(Entity unit, Entity source);

// A share is the factor itself: 0.8 makes the unit slower.
class MoveSpeedHandler final : public IStatusHandler {
 public:
  MoveSpeedHandler(World&, StatChangeOf change) : _change(change) {}
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;

 private:
  const StatChangeOf _change;
};

// Slows the unit down, and stops it altogether while whoever froze it has a skill for that. With that, it takes less
// time.
// Mechanic::Slow, Mechanic::CompleteFreeze
class FreezeHandler final : public IStatusHandler {
 public:
  explicit FreezeHandler(World& world);
  float TimeFor(Entity source, float wanted) const override;
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;

 private:
  void Renew();

  std::unique_ptr<EntityMultiMap<Owner>> _completeFreezes;
  std::unique_ptr<EntitySet> _frozen;
  std::array<Subscription, 2> _changes;
};

// Changes the cooldowns of the unit's skills; 0.8 makes them shorter.
class AttackSpeedHandler final : public IStatusHandler {
 public:
  explicit AttackSpeedHandler(World& world);
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;

 private:
  EntityMultiMap<Owner>& _skills;
};

// Changes the damage of the unit's skills, of their fires too.
class AttackDamageHandler final : public IStatusHandler {
 public:
  explicit AttackDamageHandler(World& world);
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;

 private:
  // Calls `action(skill)` with the place of each number, as a template argument.
  template <class Action>
  bool ForEachDamage(Entity owner, Action&& action) const;

  EntityMultiMap<Owner>&_skills, &_fireSkills, &_burningGroundSkills;
};

// Makes the unit take more of every hit.
class IncomeDamageHandler final : public IStatusHandler {
 public:
  explicit IncomeDamageHandler(World&) {}
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;
};

}  // namespace Systems
