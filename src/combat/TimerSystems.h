#pragma once
// Times that run down by themselves, and what their end sets right. Each costs nothing while nobody waits for it.

#include "data/Markers.h"
#include "data/Movement.h"
#include "data/Projectiles.h"
#include "data/Systems.h"

namespace Systems {

// Seconds between two shots of a skill. Whatever makes it quicker, a tenth of its own pause remains.
inline float pauseOf(const Cooldown& cooldown) {
  return std::max(cooldown.value.Get(), cooldown.value.GetBase() * 0.1f);
}

// A skill is ready again as soon as it has cooled for longer than that.
struct CooldownSystem final : AEntitySetSystem {
  using Query = Filters<With<Cooling, Cooldown>, Without<Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float dt, Entity skill) override {
    if (skill.Get<Cooling>().time.Add(dt) > pauseOf(skill.Get<Cooldown>())) Record(skill).Remove<Cooling>();
  }
};

// Projectiles, effects, statuses and the like leave when their time is up. Packed payloads don't age.
class LifetimeSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Lifetime, Expiring>, Without<Payload, Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;

 private:
  void Update(float dt, Entity entity) override {
    if (entity.Get<Expiring>().time.Add(dt) > entity.Get<Lifetime>().value) _over.push_back(entity);
  }
  // The oldest first. The order of the set changes when sounds leave it, which no save holds.
  void PostUpdate(float) override {
    _world.SortByAge(_over);
    for (const Entity entity : _over) Record(entity).Set<Disposing>();
    _over.clear();
  }

  std::vector<Entity> _over;  // in this step
};

// A projectile can't hit the same unit again for as long as an entity with the reset lives.
struct ProjectileCollisionResetSystem final : AEntitySetSystem {
  using Query = Filters<With<Disposing, ProjectileCollisionReset>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity timer) override {
    const auto& reset = timer.Get<ProjectileCollisionReset>();
    if (auto* collision = reset.collidingEntity.TryGet<ProjectileCollision>())
      collision->collided.Remove(reset.entityToRemove);
  }
};

// Nobody aims at the dying any longer. Attacks that are already on their way still reach them.
template <class TTarget>
class ATargetResetSystem : public AEntitySetSystem {
 public:
  using Query = Filters<WhenAdded<Dying>, Without<Disposing>>;
  explicit ATargetResetSystem(World& world)
      : AEntitySetSystem(world),
        _aiming(world.GetEntities()
                    .template With<TTarget>()
                    .template Without<PayloadContainer, Dying, Disposing>()
                    .AsSet()) {}

 protected:
  // Hundreds aim at somebody anew in each step, and few units die. So nobody keeps account of who aims at whom.
  void Update(float, Entity unit) override {
    const TTarget gone{Target{unit}};
    for (const Entity entity : _aiming->GetEntities())
      if (Engine::equal(entity.Get<TTarget>(), gone)) Record(entity).template Remove<TTarget>();
  }

 private:
  std::unique_ptr<EntitySet> _aiming;
};

struct TargetResetSystem final : ATargetResetSystem<Target> {
  using ATargetResetSystem::ATargetResetSystem;
};
struct AccelerationTargetResetSystem final : ATargetResetSystem<Ecs::Markable<Target, Acceleration>> {
  using ATargetResetSystem::ATargetResetSystem;
};

}  // namespace Systems
