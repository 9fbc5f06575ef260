#pragma once
// Fire the active skills, and fill what earlier attacks have brought about.

#include "combat/skills/AttackFactory.h"
#include "data/Interactions.h"
#include "data/Markers.h"

namespace Systems {

// Shots, effects and instant attacks that have come into being since the last step get their damage.
class FillAttacksSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<PayloadContainer, AcceptsModifications>, Without<Disposing>>;
  explicit FillAttacksSystem(World& world) : AEntitySetSystem(world), _attacks(world) {}

 private:
  void Update(float, Entity container) override { _attacks.Fill(container); }

  AttackFactory _attacks;
};

class SkillExecutionSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<ActiveSkill, Owner>, WithEither<Attack, EffectLauncher, Summoner>,
                        Without<Stashed, DoesNotStack, Disabled, Disposing>,
                        Without<Cooling, InProgressSkill, WaitingInteraction>>;
  explicit SkillExecutionSystem(World& world) : AEntitySetSystem(world), _attacks(world) {}

 private:
  void Update(float, Entity skill) override { _attacks.TryFire(skill); }

  AttackFactory _attacks;
};

// Gives the attack of an instant skill its container, once the skill has released it.
struct InstantSkillSystem final : AEntitySetSystem {
  using Query = Filters<With<CreatedBy, Source, Instant>,
                        Without<Skill, Payload, Marker<InstantSkillSystem>, WaitingInteraction, Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float dt, Entity attack) override;
};

}  // namespace Systems
