#pragma once
// Grants secret skills: as soon as the player's cards meet all conditions of one, he has it until the run ends, with no
// place among the cards. Higher levels take the place of lower ones.

#include "data/Messages.h"
#include "passives/Bonuses.h"
#include "session/SkillTagManager.h"

namespace Systems {

class UnlockSkillCreatorSystem final : public ISystem {
 public:
  explicit UnlockSkillCreatorSystem(World& world);

 private:
  using Tags = SkillTagManager::Tags;

  void OnTags(const Tags& tags);
  void Unlock(RowId condition);
  void Grant(RowId id, Entity player);

  World& _world;
  SkillTagManager& _tags;
  std::unique_ptr<EntitySet> _conditions, _secrets;  // still open
  std::unique_ptr<EntitySet> _players, _granted;
  Subscription _newTags;
};

}  // namespace Systems
