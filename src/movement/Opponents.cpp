#include "movement/Opponents.h"

#include "movement/crowd/Simulator.h"

namespace Systems {

using namespace Data::Components;

Entity closestEnemyOf(const Data::IFilterProvider& units, Entity unit) {
  const auto* id = unit.TryGet<SimID>();
  return id ? units.TryGetEntity(RVO::Simulator::Instance().getClosestEnemy(id->value)) : Entity();
}

Entity findClosestEnemy(const Data::IFilterProvider& units, Entity unit, const Data::ILocator& candidates,
                        float rangeSq) {
  if (const Entity known = closestEnemyOf(units, unit)) return known;
  const Entity found = candidates.TryGetNearestEntity(unit, rangeSq);
  const auto *own = unit.TryGet<SimID>(), *theirs = found.TryGet<SimID>();
  if (own && theirs) RVO::Simulator::Instance().getAgent(own->value).closestEnemy = theirs->value;
  return found;
}

float radiusOf(Entity unit) {
  const auto* agent = unit.TryGet<RVOAgent>();
  return agent ? agent->radius.Get() : 0;
}

bool isBeyond(float range, Entity unit, Entity other) {
  const float reach = range + radiusOf(unit) + radiusOf(other);
  const glm::vec2 way = other.Get<Position>().value - unit.Get<Position>().value;
  return glm::dot(way, way) > reach * reach;
}

}  // namespace Systems
