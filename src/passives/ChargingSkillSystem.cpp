#include "passives/ChargingSkillSystem.h"

#include "data/DamageExtensions.h"
#include "engine/scene/Layers.h"
#include "worlds/SceneObjectPool.h"

namespace Systems {

constexpr float SPARED_TIME = 1;  // seconds until the same rush can hit a unit again

ChargingSkillSystem::ChargingSkillSystem(World& world)
    : AEntitySetSystem(world), _units(Engine::Layers::mask(Global::Layers::UNITS)), _shoves(world), _blocks(world) {}

void ChargingSkillSystem::Update(float, Entity rush) {
  const Entity unit = rush.Get<Owner>().value;
  if (!unit.Has<RVOAgent>() || !unit.Has<Position>()) return;
  const glm::vec3 from = toWorld(rush.Get<Position>().value), way = toWorld(unit.Get<Position>().value) - from;
  rush.Set(unit.Get<Position>());
  const float distance = glm::length(way);
  const glm::vec3 direction = distance > 1e-5f ? way / distance : glm::vec3(0);
  const int count = Engine::Colliders::onWay(from, direction, unit.Get<RVOAgent>().radius, distance, _units, _hits);
  const Entity charge = rush.Get<Source>().value;
  for (const Engine::ColliderHit& hit : std::span(_hits).first(static_cast<size_t>(count))) {
    const Entity other = Managers::entityOf(*hit.collider);
    const auto* side = other.TryGet<TargetType>();
    if (!side || unit.Get<TargetType>().MatchTeam(*side) || _blocks.Has(charge, other)) continue;
    PayloadDamageUpon(charge, unit, other, rush.Get<Charging>().damage, rush.Get<DamageType>());
    _shoves.Add(other, unit);
    _blocks.Set(charge, other, SPARED_TIME);
  }
}

}  // namespace Systems
