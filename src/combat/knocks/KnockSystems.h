#pragma once
// Moves those who are pushed: by areas that push, by bosses who run into them, and by attacks. A step gathers all
// shoves first and then turns each unit's sum into movement, which fades or ends at a wall.

#include "combat/knocks/Blocks.h"
#include "combat/knocks/Shoves.h"
#include "data/Interactions.h"
#include "data/MovementContracts.h"
#include "data/Skills.h"

namespace Data::Components::Fight {
// Hurts and shoves within the entity's Radius.
struct PushForce {
  Num damage;
  UnmanagedEnum<DamageType> damageType;
  Num damagePeriod;
};
}  // namespace Data::Components::Fight

namespace Systems {

// Areas shove everybody within them, and hurt their enemies once a period.
class PushForceSystem final : public AEntitySetSystem {
 public:
  using Query =
      Filters<With<TargetType, PushForce, CreatedBy, Position, Radius, Source>, Without<Disposing, EffectCreator>>;
  explicit PushForceSystem(World& world);

 private:
  void Update(float, Entity area) override;
  void Hurt(Entity area, Entity unit);

  IFilterProvider& _units;
  Shoves _shoves;
  Blocks<PushForceSystem> _hurt;
};

// Units that others can't stop shove aside whom they run into. Ends the gathering of shoves.
class KnockAroundSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<KnockingAround, RVOAgent, SimID, Velocity>, Without<Disposing, Dying, RvoDisabled>>;
  explicit KnockAroundSystem(World& world);
  void Run(float dt) override;

 private:
  void Update(float dt, Entity unit) override;
  static void Finish(Entity knock);

  IFilterProvider& _units;
  Shoves _shoves;
  std::unique_ptr<EntitySet> _knocks;
};

// Throws a unit back later in this step, as a payload with a Knockback does, but without an entity of its own: an area
// may throw a whole crowd.
struct ThrowMessage {
  Entity unit;
  glm::vec2 direction;
  Knockback knockback;
};

// Throws units back, the further the more pushes they get within a step. Whoever meets a wall on the way is stunned for
// as long as the flight would have taken.
class ApplyKnockbackSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Knockback>, Without<Owner, Disposing, Payload, WaitingInteraction>>;
  explicit ApplyKnockbackSystem(World& world);
  void Run(float dt) override;

 private:
  void Update(float, Entity knock) override;
  void Throw(Entity unit, glm::vec2 way, const Knockback& knockback);
  void OnWallHit(Entity unit);
  void Stun(Entity unit, float seconds);

  BlockExecutionScope _blockExecution;
  std::unique_ptr<EntitySet> _stopped;  // by walls
  std::unique_ptr<EntityMultiMap<Owner>> _stuns;
  std::vector<ThrowMessage> _thrown;  // in this step
  std::vector<Entity> _flying;        // since this step
  Subscription _wallHit, _throwing;
};

}  // namespace Systems
