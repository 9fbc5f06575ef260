#include "combat/projectiles/ShotSystem.h"

#include "data/Interactions.h"
#include "data/Movement.h"
#include "ecs/Assembly.h"

namespace Systems {

AShotSystem::AShotSystem(World& world)
    : AEntitySetSystem(world),
      _containers(
          world.GetEntities().With<WaitingInteraction>().Without<Disposing>().SharedMultiMap<PayloadContainer>()),
      _payloads(world.GetEntities().Without<Disposing>().SharedMultiMap<Payload>()) {}

bool AShotSystem::IsLoaded(Entity shot) {
  if (_containers.ContainsKey({shot})) return true;
  Record(shot).Set<Disposing>();
  return false;
}

void AShotSystem::Release(Entity shot, std::span<const Entity> containers, bool isLast, Entity target,
                          glm::vec2 place) {
  for (const Entity original : containers) {
    const Entity container = isLast ? original : _cloner.Clone(_world, original, _payloads);
    if (target.IsAlive()) container.Set(Target{target});
    container.Set(Position::Of(place));
    Post(Messages::FinishForMessage{container, false});
  }
  if (isLast) Record(shot).Set<Disposing>();
}

bool AShotSystem::Meets(Entity shot, Entity unit) {
  const TargetType* type = unit.TryGet<TargetType>();
  if (!type || !type->MatchTeam(shot.Get<TargetType>()) || !shot.Get<ProjectileCollision>().collided.Add(unit))
    return false;
  shot.NotifyChanged<ProjectileCollision>();
  return true;
}

bool AShotSystem::Hit(Entity shot, std::span<const Entity> containers, Entity unit, glm::vec2 place) {
  const ProjectileCollision& collision = shot.Get<ProjectileCollision>();
  const bool isLast = collision.maxCollisions >= 1 && collision.collided.Count() >= collision.maxCollisions;
  const float cooldown = collision.hitCooldown;
  Release(shot, containers, isLast, unit, place);
  if (isLast || cooldown <= 0) return isLast;
  Norvec::assemble(_world.CreateEntity(), [&](Entity timer) {
    timer.Set(ProjectileCollisionReset{shot, unit});
    timer.Set(Lifetime{cooldown});
    timer.Set(Expiring{});
  });
  return false;
}

}  // namespace Systems
