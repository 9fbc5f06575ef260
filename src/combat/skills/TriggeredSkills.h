#pragma once
// Passive skills that fire another skill when something happens. That skill stands ready as a child that never fires by
// itself; when its moment comes it is marked, and fires as soon as its owner has its hands free.

#include "assets/Passives.h"
#include "combat/skills/AttackFactory.h"
#include "data/Drops.h"
#include "data/Interactions.h"
#include "data/Markers.h"
#include "data/Messages.h"

namespace Systems {

struct Triggered {
  ECS(1, 4096)
};

// Acts on the marked children. `TTrigger` is the component of the passive skills, `TSystem` the system itself.
template <class TSystem, class TTrigger>
class ATriggeredSkillSystem : public AEntitySetSystem {
 public:
  using Query =
      Filters<With<Marker<TSystem>, Triggered, Owner>, Without<WaitingInteraction, InProgressSkill, Disposing>>;
  explicit ATriggeredSkillSystem(World& world);
  void Init() override;

 protected:
  // Marks the skill that belongs to the passive.
  void Fire(Entity passive);

  std::unique_ptr<EntitySet> _passives;  // those in use

 private:
  void Update(float dt, Entity skill) override;
  void AddSkill(Entity passive);

  AttackFactory _attacks;
  std::unique_ptr<EntityMultiMap<ChildSkill>> _skills;
  Subscription _added;
};

class OnDropCollectedSkillSystem final : public ATriggeredSkillSystem<OnDropCollectedSkillSystem, OnDropCollected> {
 public:
  explicit OnDropCollectedSkillSystem(World& world);

 private:
  Subscription _collected;
};

// When skills with matching tags have cooled down often enough.
class OnSkillActivationSkillSystem final
    : public ATriggeredSkillSystem<OnSkillActivationSkillSystem, SkillActivationTrigger> {
 public:
  explicit OnSkillActivationSkillSystem(World& world);
  void Run(float dt) override;

 private:
  void Count(Entity readySkill);

  std::unique_ptr<EntitySet> _readySkills;  // since the last step
  Subscription _ready;                      // most of them fire, and cool again, before this system has its turn
};

// When enough of those at whom the passive is aimed have died.
class OnKillCounterSkillSystem final : public ATriggeredSkillSystem<OnKillCounterSkillSystem, KillCounter> {
 public:
  explicit OnKillCounterSkillSystem(World& world);

 private:
  void Count(Entity deadUnit);

  Subscription _died;
};

}  // namespace Systems
