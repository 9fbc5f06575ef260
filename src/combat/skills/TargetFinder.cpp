#include "combat/skills/TargetFinder.h"

#include "data/Projectiles.h"
#include "database/Tables.h"
#include "movement/Opponents.h"
#include "movement/PositionService.h"

namespace Systems {

TargetFinder::TargetFinder(World& world)
    : _units(unitsOf(world)),
      _shots(world.GetEntities().With<Projectile>().Without<Disposing>().SharedMultiMap<CreatedBy>()) {}

// A skill that has summoned as many helpers as it may have is `Disabled`.
std::optional<Entity> TargetFinder::Find(Entity skill) const {
  if (skill.IsEnabled<Disabled>() || skill.IsEnabled<OutOfRange>() || !HasShotLeft(skill)) return std::nullopt;
  const auto* radius = skill.TryGet<Radius>();
  if (skill.Has<Untargeted>() || skill.Has<Summoner>() || !radius || radius->value == UNLIMITED) return Entity();

  const Entity owner = skill.Get<Owner>().value;
  if (!owner.Has<Position>()) return std::nullopt;
  const auto* chosen = owner.TryGet<Target>();
  const Entity target =
      chosen && chosen->value.IsAlive() ? chosen->value : FindNearest(owner, skill, radius->value + radiusOf(owner));
  if (!target.Has<Position>() || isBeyond(radius->value, owner, target)) return std::nullopt;
  return target;
}

// Some kinds of shots are limited in number for each skill.
bool TargetFinder::HasShotLeft(Entity skill) const {
  const int count = _shots.Count({skill});
  if (count == 0 || !skill.Has<Ranged>()) return true;
  const int limit = Database::Projectile::Require(skill.Get<Ranged>().projectileName).maxProjectiles();
  return limit <= 0 || count < limit;
}

Entity TargetFinder::ClosestEnemyOf(Entity unit) const { return closestEnemyOf(_units, unit); }

Entity TargetFinder::FindNearest(Entity owner, Entity skill, float reach) const {
  const auto* targets = skill.TryGet<TargetType>();
  if (!targets) return {};
  const float range = reach + Const::MAX_ENEMY_RADIUS;
  const ILocator& candidates = _units.MatchTargetType(static_cast<int>(targets->TeamValue()), false);
  if (!owner.Has<RVOAgent>()) return candidates.TryGetNearestEntity(owner.Get<Position>().value, range * range);
  return owner.Has<SimID>() ? findClosestEnemy(_units, owner, candidates, range * range) : Entity();
}

}  // namespace Systems
