#pragma once
// Where units head and aim because the player or their own eyes say so, and the views that turn with it.

#include "data/Contracts.h"
#include "data/MovementContracts.h"
#include "data/Projectiles.h"
#include "data/Skills.h"
#include "data/Systems.h"
#include "ecs/EntityContainers.h"

namespace Systems {

// The player walks as the stick or the keys say, unless a charge or a push drives him. The last velocity that wasn't
// zero stays known.
class PlayerVelocityInputSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Velocity, PlayerComponent>>;
  using AEntitySetSystem::AEntitySetSystem;

 private:
  void Update(float, Entity player) override;
};

// Units with a skill at hand that needs aiming look at their closest enemy. Once they attack they keep to where they
// aim, or where their warning points.
class NpcLineOfSightInputSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<LineOfSight, Velocity, RVOAgent, Position>, Without<OutOfRange, Busy, PlayerComponent>>;
  explicit NpcLineOfSightInputSystem(World& world);

 private:
  void Update(float, Entity unit) override;

  IFilterProvider& _units;
  std::unique_ptr<EntityMultiMap<Owner>> _readySkills;
};

// The player looks to the mouse or along the second stick. Off while the game aims by itself.
class PlayerLineOfSightInputSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<LineOfSight, Velocity, Position, PlayerComponent>>;
  explicit PlayerLineOfSightInputSystem(World& world);

 private:
  void Update(float, Entity player) override;

  Engine::Subscription _autoAim;
};

// Turns views. Also once when a run has been restored, for new views look straight ahead.
class ARotationSystem : public AEntitySetSystem {
 public:
  explicit ARotationSystem(World& world);

 private:
  Engine::Subscription _restored;
};

// Views of projectiles and the like point where they fly.
struct RotationByVelocity final : ARotationSystem {
  using Query = Filters<WithEither<Target, MovementTarget, Direction>, With<IRotatable, Velocity>,
                        Without<Rotated, RVOAgent, OutOfView>>;
  using ARotationSystem::ARotationSystem;
  void Update(float, Entity entity) override;
};

// Views of things that rise or fall tip accordingly.
struct RotationVerticalVelocity final : ARotationSystem {
  using Query = Filters<With<Velocity, VerticalAcceleration, IRotatable>, Without<RVOAgent>>;
  using ARotationSystem::ARotationSystem;
  void Update(float, Entity entity) override;
};

}  // namespace Systems
