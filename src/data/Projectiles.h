#pragma once
// A projectile or ray from its launch to its end.

#include "data/Skills.h"

// clang-format off
namespace Data::Components::Fight {

struct Projectile         { ECS(256, 4096) Num speed, bias; };  // launch speed and its random spread
struct ProjectileLauncher { ECS(256, 4096) std::string address; };  // disabled once launched
struct ProjectileCollision {  // without a limit of hits where maxCollisions is below 1
  ECS(512, 4096) MODIFIABLE Num size; NumInt maxCollisions; Num hitCooldown; SharedSet<EntityLink> collided;
  static ProjectileCollision Get(float size, int maxCollisions, float hitCooldown) {
    return {size, maxCollisions, hitCooldown, SharedSet<EntityLink>::Claim()};
  }
  ProjectileCollision Clone() const { return Get(size, maxCollisions, hitCooldown); }  // with a list of its own of whom it has hit
};
struct ProjectileCollisionReset { ECS(128, 4096) EntityLink collidingEntity, entityToRemove; };
struct Duplicated         { ECS(256, 4096) NumInt duplicateNumber, generationSize; };
struct AffectedTargets {  // whom an expanding area has reached; copies share it, clones don't
  ECS(32, 4096) SharedSet<EntityLink> set;
  static AffectedTargets Get() { return {SharedSet<EntityLink>::Claim()}; }
  AffectedTargets Clone() const { return {set.Clone()}; }
};

namespace Projectiles {
struct Deflekted   { ECS(256, 4096) Num angle; };  // radians
struct Trace       { Assets::TraceData data; Num2 lastSpamPos; Num next; };
struct Ray         { ECS(1, 4096) };
struct FollowSight {};
namespace Rays { struct Chained { NumInt sequenceId; }; }
using namespace Rays;
}  // namespace Projectiles
using namespace Projectiles;

}  // namespace Data::Components::Fight
// clang-format on
