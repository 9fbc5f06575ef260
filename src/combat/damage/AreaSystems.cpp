#include "combat/damage/AreaSystems.h"

#include "combat/damage/Knockable.h"
#include "core/VectorUtils.h"
#include "worlds/WorldManager.h"

namespace Systems {

ExpandCircleAreaSystem::ExpandCircleAreaSystem(World& world)
    : AEntitySetSystem(world),
      _containers(world.GetEntities()
                      .With<WaitingInteraction>()
                      .Without<AcceptsModifications, Disposing>()
                      .SharedMultiMap<PayloadContainer>()),
      _payloads(world.GetEntities().Without<AcceptsModifications, Disposing>().SharedMultiMap<Payload>()) {}

void ExpandCircleAreaSystem::Update(float dt, Entity area) {
  auto& growth = area.Get<CircleAreaExpansion>();
  growth.elapsedTime.Add(dt);
  const bool isGrown = !(growth.elapsedTime < growth.duration);
  const float share = isGrown ? 1 : std::max(0.f, growth.elapsedTime / growth.duration);
  const CircleArea circle{growth.startRadius + (growth.endRadius - growth.startRadius) * share};
  const auto* affected = area.TryGet<AffectedTargets>();

  for (const Entity original : copyOf(_containers[{area}])) {
    const Entity container = isGrown ? original : _cloner.Clone(_world, original, _payloads);
    _world.Publish(Messages::FinishForMessage{container, false});
    for (const Entity payload : copyOf(_payloads[{container}])) {
      if (!payload.Has<CircleArea>()) continue;
      payload.Set(circle);
      if (affected) payload.Set(*affected);
    }
  }
  if (isGrown) Record(area).Set<Disposing>();
}

ClonePayloadsSystem::ClonePayloadsSystem(World& world)
    : AEntitySetSystem(world),
      _units(Managers::WorldManager::Get<IPositionService>(Global::Worlds::ROOT).Filters(world).EmptyFilter()) {}

void ClonePayloadsSystem::Update(float, Entity area) {
  Record(area).Set<Disposing>();
  const glm::vec2 centre = area.Get<Position>().value;
  auto found = ListPool<Entity>::Claim();
  if (!_units.TryGetAgentsInRadius(centre, area.Get<CircleArea>().radius, Const::MAX_ENEMY_RADIUS, *found)) return;

  const ClonePayloads clones = area.Get<ClonePayloads>();
  const auto* targets = clones.damage.TryGet<TargetType>();
  const Entity first = area.Has<Target>() ? area.Get<Target>().value : Entity();
  for (const Entity unit : found) {
    const auto* side = unit.TryGet<TargetType>();
    if (unit == first || !side || !targets || !side->MatchTeam(*targets)) continue;
    auto* affected = area.TryGet<AffectedTargets>();
    if (!affected || affected->set.Add(unit)) HandOn(clones, centre, unit);
  }
}

void ClonePayloadsSystem::HandOn(const ClonePayloads& clones, glm::vec2 centre, Entity unit) {
  for (const Entity payload : std::span(clones.clonees).first(clones.clonesCount)) {
    if (const auto* damage = payload.TryGet<Damage>()) {
      const Entity copy = _cloner.CloneWithinSameContainer(payload);
      copy.Set(Target{unit});
      copy.Set(Damage{damage->amount * clones.mult, damage->type});
      copy.Set(Ecs::Markable<EntityLink, ClonePayloads>{clones.damage});
    } else if (payload.Has<Knockback>() && CanBeKnocked(unit)) {
      const Entity copy = _cloner.CloneWithinSameContainer(payload);
      copy.Set(Target{unit});
      copy.Set(Direction{directionOf(unit.Get<Position>().value - centre)});
    }
  }
}

}  // namespace Systems
