#pragma once
// With the right passive skill, dying enemies fire the player's shots once more from where they fall.

#include "assets/Passives.h"
#include "combat/skills/AttackFactory.h"
#include "data/Markers.h"
#include "data/SceneLinks.h"

namespace Systems {

// Mechanic::ChainDeath
class ExecuteForeignSkillsSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<ScenoComponent, TargetType, Position, Dying>, Without<Processed, Disposing>>;
  explicit ExecuteForeignSkillsSystem(World& world);

 private:
  void Update(float dt, Entity deadUnit) override;
  // Stands in for the dead unit, whose hands are full from now on.
  Entity MakeShooter(Entity deadUnit) const;
  Entity Copy(Entity skill, Entity shooter, Entity passive) const;
  void Fire(Entity skill) const;

  const AttackFactory _attacks;
  std::unique_ptr<EntitySet> _passives;
  std::unique_ptr<EntityMultiMap<Owner>> _skills;
  std::unique_ptr<EntityMultiMap<ChildSkill>> _childSkills;
  EntityMultiMap<CreatedBy>& _shots;
};

}  // namespace Systems
