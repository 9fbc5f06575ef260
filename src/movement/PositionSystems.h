#pragma once
// Turns velocities into positions, and positions into places of views.
//
// Units of the crowd stop at the edges of obstacles. Units with a body of their own (CollisionalAgent: the player, and
// those that are knocked about or charge) are moved as that body and pushed out of what they run into. Whatever is
// attached to a mover (`Attached` names it) goes along. `WallHit` tells of a wall met in this step while somebody else
// drove the unit.

#include "data/Markers.h"
#include "data/MovementContracts.h"
#include "data/Projectiles.h"
#include "data/SceneLinks.h"
#include "data/Systems.h"
#include "ecs/EntityContainers.h"

namespace Systems {

using Attached = Markable<Target, Velocity>;

// Pushes the body out of what it touches, twice at most: a corner has two sides. Adds that to the step it has made;
// false when it touches nothing.
bool pushOut(const IObstacleManager& obstacles, CollisionalAgent& agent, glm::vec2& step);

class ApplyVelocitySystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Position, Velocity>, Without<CollisionalAgent>>;
  explicit ApplyVelocitySystem(World& world);

 private:
  void Update(float dt, Entity entity) override;

  EntityMultiMap<Attached>& _attached;
};

class ApplyUncontrolledCollisionalAgentVelocitySystem final : public AEntitySetSystem {
 public:
  using Query = Filters<Without<Controlled>, With<Velocity, CollisionalAgent>>;
  explicit ApplyUncontrolledCollisionalAgentVelocitySystem(World& world);

 private:
  void Update(float dt, Entity entity) override;

  IObstacleManager& _obstacles;
  EntityMultiMap<Attached>& _attached;
};

class ApplyControlledCollisionalAgentVelocitySystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Controlled, CollisionalAgent, Velocity, Position>>;
  explicit ApplyControlledCollisionalAgentVelocitySystem(World& world);

 private:
  void Update(float dt, Entity entity) override;

  IObstacleManager& _obstacles;
};

// Also gives the player a body, on every map a new one.
class ApplyCollisionalAgentPositionSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<CollisionalAgent, Position>, Without<Disposing>>;
  explicit ApplyCollisionalAgentPositionSystem(World& world);
  ~ApplyCollisionalAgentPositionSystem() override;
  void Init() override;

 private:
  void Update(float, Entity entity) override;
  void RemoveBodies();

  IObstacleManager& _obstacles;
  EntitySet& _players;
  Engine::Subscription _playerAdded, _bodyRemoved, _mapLoaded, _mapDestroyed;
};

// Notes where each view stands when a fixed step begins.
struct SavePositionSystem final : AEntitySetSystem {
  using Query = Filters<With<ScenoComponent, Position>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity entity) override;
};

// Each frame, shows things on their way from where they stood to where the last fixed step has put them. The camera
// follows at once, so that what comes after it can be placed on the screen.
class ApplyPositionLerpSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<Without<Ray, Disposing>, With<Position, ScenoComponent>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Init() override;

 private:
  void Update(float, Entity entity) override;
  void PostUpdate(float) override;
  // Shows everything where it is by now. Where it stood isn't saved, and what is in view or hit by a ray depends on it:
  // so the saved run and the one that is made of the save go on alike.
  void ArriveAll();

  Engine::Subscription _saving, _restored;
};

// Beams hang on two ends, so they show the last step as it is.
struct ApplyPositionStraightSystem final : AEntitySetSystem {
  using Query = Filters<Without<Disposing>, With<ScenoComponent, Position, Ray>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity entity) override;
};

}  // namespace Systems
