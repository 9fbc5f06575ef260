#pragma once
// The last boss dies five times. Four times he rises again at once, as another row of the unit table, while all other
// enemies die; what the level sends against the player changes with him.

#include "combat/damage/DeathSystem.h"
#include "data/Contracts.h"
#include "data/Visuals.h"
#include "database/Tables.h"

namespace Systems {

class VakarDeathSystem final : public DeathSystem {
 public:
  explicit VakarDeathSystem(World& world);
  void Init() override;

  // From 1 to 5; 6 when he is gone for good.
  static int GetPhase(Entity vakar);

 protected:
  void PostUpdate(float dt) override;
  void Kill(Entity unit) override;
  void KillSkill(Entity owner, Entity skill, bool dispose) override;

 private:
  void Rise(Entity vakar, int phase);
  void Rebuild(Entity vakar, Database::Unit& row);
  void Hold(Entity vakar, const SimpleAnimation& begun = {});
  void FreeAll();
  void Play(Entity vakar, const std::string& sound);

  EntityMultiMap<Owner>&_knockers, &_blows, &_stuns;
  EntitySet &_held, &_units;
  Entity _fallen;                         // in this step
  const Database::Unit* _next = nullptr;  // what he becomes, while he does
  GenericAnimationProcessor _arrival;
  std::shared_ptr<ISoundToken> _sound;
};

}  // namespace Systems
