#pragma once
// Passive skills that change shots: where they fly, how many they are and how much they hit.

#include "data/Cloners.h"
#include "data/Movement.h"
#include "data/Projectiles.h"
#include "passives/OutputSystem.h"

namespace Systems {

// Turns shots, or instant attacks, aside: by a fixed angle, by one that sweeps on with each shot, or by chance.
// Mechanic::Deflektor
template <class TOutput>
struct DirectionShiftSystem final : AOutputSystem<Deflektor, TOutput> {
  using AOutputSystem<Deflektor, TOutput>::AOutputSystem;
  void Change(Entity output, Entity passive) override;
};

// Fires more than one shot at once, in a fan or in any direction.
// Mechanic::Duplicator
class AdditionalProjectilesSystem : public AOutputSystem<DuplicateProjectilesBonus, Projectile> {
 public:
  using AOutputSystem::AOutputSystem;

 protected:
  void Change(Entity shot, Entity passive) override;

 private:
  PayloadCloner _cloner;
};

// While an attack is prepared, shows a warning for each of its shots.
// Mechanic::Duplicator
struct AdditionalProjectilesPrepareSystem final : AdditionalProjectilesSystem {
  using Query = Filters<With<Projectile, Source, CreatedBy, PreparationType>, Without<Duplicated, Payload, Disposing>>;
  explicit AdditionalProjectilesPrepareSystem(World& world) : AdditionalProjectilesSystem(world, Works::OnParent) {}
};

// Mechanic::MaxHitBonus
struct MaxCollisionBonusSystem final : AOutputSystem<MaxCollisionsBonus, ProjectileCollision> {
  using AOutputSystem::AOutputSystem;
  void Change(Entity shot, Entity passive) override;
};

// Shots that have hit somebody fly on in another direction.
class ProjectileRicochetSystem final : public AEntitySetSystem {
 public:
  using Query =
      Filters<With<CreatedBy, Projectile, Direction, Velocity>, WhenChanged<ProjectileCollision>, Without<Disposing>>;
  explicit ProjectileRicochetSystem(World& world);

 private:
  void Update(float dt, Entity shot) override;

  std::unique_ptr<EntityMultiMap<ChildSkill>> _passives;
};

}  // namespace Systems
