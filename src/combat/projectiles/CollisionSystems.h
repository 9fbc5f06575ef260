#pragma once
// Finds out whom flying projectiles touch. Those that are aimed at one unit alone end when they reach it (see
// FinishSystems.h), rays have their own system (RaySystems.h).

#include "combat/projectiles/ShotSystem.h"
#include "data/Drops.h"
#include "data/MovementContracts.h"

namespace Systems {

// Tells each projectile how wide the smallest of those is whom it may hit. A slow one needs no look at the crowd in
// the steps in which it can't have passed through anybody.
class CollisionPassSetupSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Projectile, ProjectileCollision, CollisionPass, TargetType>,
                        Without<AcceptsModifications, PreparationType, Bounce, ProjectileLauncher, Payload, Disposing>>;
  explicit CollisionPassSetupSystem(World& world);

 private:
  using BySize = std::unique_ptr<EntitySortedSet<RVOAgent>>;

  void PreUpdate(float) override;
  void Update(float, Entity shot) override;
  BySize TeamBySize(uint32_t team) const;

  BySize _players, _enemies;
  int _playerRadius = 0, _enemyRadius = 0;
};

// Bouncing projectiles pass over everybody and deliver where they touch the ground.
class ProjectileCollisionSystem final : public AShotSystem {
 public:
  using Query =
      Filters<With<Projectile, ProjectileCollision, Position, TargetType>,
              Without<Disposing, Payload, AcceptsModifications, PreparationType, ProjectileLauncher, Bounce, Ray>>;
  explicit ProjectileCollisionSystem(World& world);

 private:
  void Update(float, Entity shot) override;
  void FindTouched(Entity shot);
  void OnBounce(Entity shot);

  IFilterProvider& _units;
  std::function<bool(Entity)> _isFlying;
  Subscription _bounced;
  std::vector<int> _touched;  // ids in the crowd
};

}  // namespace Systems
