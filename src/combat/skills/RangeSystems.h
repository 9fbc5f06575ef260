#pragma once
// Enemies with weapons that reach far need not come near: these say who may attack from where it stands.

#include "assets/Passives.h"
#include "combat/skills/TargetFinder.h"
#include "data/Interactions.h"
#include "data/Skills.h"

namespace Systems {

// The crowd marks enemies that haven't reached their target yet. Those with a far-reaching skill at the ready may use
// it all the same.
class OutOfRangeUnitSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<RVOAgent, OutOfRange>, Without<Disposing, Casting, Busy, PlayerComponent, Dying>>;
  explicit OutOfRangeUnitSystem(World& world);

 private:
  void Update(float dt, Entity unit) override;

  EntityMultiMap<Owner>& _rangedSkills;
  std::unique_ptr<EntityMultiMap<Owner>> _areaSkills;
};

// Skills with a limited range wait until the unit's target has come near enough.
class OutOfRangeSkillSystem final : public AEntitySetSystem {
 public:
  using Query =
      Filters<With<ActiveSkill, RangeLimit, Owner>, Without<InProgressSkill, Cooling, WaitingInteraction, Disposing>>;
  explicit OutOfRangeSkillSystem(World& world) : AEntitySetSystem(world), _targets(world) {}

 private:
  void Update(float dt, Entity skill) override;
  bool IsInRange(Entity skill) const;

  TargetFinder _targets;
};

}  // namespace Systems
