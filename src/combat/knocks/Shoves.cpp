#include "combat/knocks/Shoves.h"

#include "combat/damage/Knockable.h"
#include "core/RND.h"
#include "core/VectorUtils.h"

namespace Systems {

using glm::vec2;

Shoves::Shoves(World& world)
    : _world(world),
      _knockers(world.GetEntities().With<Marker<KnockingAround>>().Without<Disposing>().SharedMultiMap<Owner>()),
      _knocks(world.GetEntities().With<Marker<KnockingAround>>().Without<Disposing>().SharedMultiMap<Target>()) {}

void Shoves::Add(Entity unit, Entity source) const {
  const TargetType* type = source.TryGet<TargetType>();
  Add(unit, source, source.Get<Position>().value, source.Get<RVOAgent>().radius, type ? type->value.Get() : 0);
}

void Shoves::Add(Entity unit, Entity source, vec2 centre, float radius, uint32_t targetType) const {
  if (!CanBeKnocked(unit)) return;
  const TargetType* type = unit.TryGet<TargetType>();
  const uint32_t level = type ? type->ObstacleValue() : 0, meant = targetType & TargetType::ANY_OBSTACLE;
  if (level && meant && !(level & meant)) return;
  const RVOAgent* body = unit.TryGet<RVOAgent>();
  if (!body || body->radius <= 0) return;
  const vec2 way = unit.Get<Position>().value - centre;
  const float reach = body->radius + radius;
  if (glm::dot(way, way) > reach * reach) return;
  const auto knockers = _knockers[{source}];
  const Knockback* force = knockers.empty() ? nullptr : knockers[0].TryGet<Knockback>();
  if (!force) return;

  const vec2 away = glm::dot(way, way) > std::numeric_limits<float>::epsilon() ? glm::normalize(way)
                                                                               : _world.Get<RND>().NextDirection();
  const vec2 shove = away * (force->speed * radius / body->radius);
  const float braking = force->acceleration;
  const Entity knock = KnockOf(unit);
  knock.Get<KnockedBy>().knockers.Add(source);
  if (!knock.Has<Acceleration>()) {
    knock.Set(Acceleration{braking, std::numeric_limits<float>::max()});
  } else if (Num& value = knock.Get<Acceleration>().value; value < braking) {
    value.Set(braking);
  }
  const Direction* before = knock.TryGet<Direction>();
  const vec2 sum = before ? (before->value + shove) * 0.5f : shove;
  if (before && directionOf(sum) == vec2(0)) {
    knock.Remove<Direction>();
  } else {
    knock.Set(Direction{sum});
  }
}

Entity Shoves::KnockOf(Entity unit) const {
  const auto found = _knocks[{unit}];
  if (!found.empty()) return found[0];
  const Entity knock = _world.CreateEntity();
  knock.Set(Target{unit});
  knock.Set(KnockedBy{SharedSet<EntityLink>::Claim()});
  knock.Set<Marker<KnockingAround>>();
  return knock;
}

}  // namespace Systems
