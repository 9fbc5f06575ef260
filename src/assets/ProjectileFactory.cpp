#include "assets/Factories.h"
#include "data/Interactions.h"
#include "data/Projectiles.h"

namespace DataAccess {
namespace {

void addBounce(const Database::bouncing& row, Entity eProjectile) {
  const float velocity = row.startVelocity(), gravity = row.gravity();
  eProjectile.SetDisabled(Velocity{.vertical = row.fromTop() ? -velocity : velocity});
  eProjectile.Set(
      Bounce{0, row.limit().Get(), row.bounceFactor().Get(), row.velocityThreshold().Get(), row.destroyOnLast().Get()});
  eProjectile.Set(VerticalAcceleration{gravity});
  // A projectile that falls from this height lands with that speed.
  if (row.fromTop()) eProjectile.Set(TopDown{velocity * velocity * 0.5f / gravity});
}

}  // namespace

Entity ProjectileFactory::Create(const Database::Projectile& row, World& world) {
  return construct(world, [&](Entity eProjectile) {
    eProjectile.Set(Interactor{false});
    eProjectile.SetDisabled(WaitingInteraction{AbortBehaviour::Dispose});
    eProjectile.Set(ProjectileLauncher{row.address().value_or("")});
    eProjectile.Set(Projectile{row.speed().Get(), row.speedBias().Get()});
    eProjectile.Set<AcceptsModifications>();
    if (row.size() > 0 || row.maxCollisions() > 0 || row.hitCooldown() > 0)
      eProjectile.Set(ProjectileCollision::Get(row.size(), row.maxCollisions(), row.hitCooldown()));
    if (row.lifetimeWeak() > 0) {
      eProjectile.Set(Lifetime{row.lifetimeWeak().Get()});
      eProjectile.Set<Expiring>();
    }
    if (row.acceleration() != 0) eProjectile.Set(Acceleration{row.acceleration().Get(), row.maxSpeed().Get()});
    if (const auto bounces = row.bouncing()) addBounce(*bounces->front(), eProjectile);
    if (const auto paths = row.trajectory()) {
      const Database::trajectory& path = *paths->front();
      eProjectile.Set(Trajectory{path.type(), path.angleCount(), path.clockwise(), path.radius()});
    }
    if (row.maxProjectiles() > 0) eProjectile.Set(Limit<int32_t>{row.maxProjectiles()});
    eProjectile.SetDisabled(SoundClip{.groupName = "hit-" + row.name(), .usePan = true});
  });
}

Entity EffectFactory::Create(const Database::Effect& row, World& world) {
  return Create(EffectCreator{row.address().value_or(""), row.simple(), row.loop(), row.ground(),
                              row.ground() ? row.groundHeight().Get() : 0},
                world);
}

Entity EffectFactory::Create(const EffectLauncher& launcher, World& world) {
  return Create(EffectCreator{launcher.address, launcher.isSimple, launcher.isLooping, launcher.isOnGround,
                              launcher.groundHeight},
                world);
}

Entity EffectFactory::Create(const EffectCreator& creator, World& world) {
  return construct(world, [&](Entity eEffect) {
    eEffect.Set<Interactor>();
    eEffect.SetDisabled(WaitingInteraction{AbortBehaviour::Dispose});
    eEffect.Set(creator);
    eEffect.Set<AcceptsModifications>();
  });
}

}  // namespace DataAccess
