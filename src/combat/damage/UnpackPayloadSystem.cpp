#include "combat/damage/UnpackPayloadSystem.h"

#include "assets/Factories.h"
#include "combat/damage/Knockable.h"
#include "data/Interactions.h"
#include "movement/Opponents.h"

namespace Systems {

// A unit's melee attack finds nobody where its target has walked away since the arm was raised.
static bool missesTarget(Entity container, Entity host) {
  constexpr float SLACK = 8;  // the arm is a little longer than the distance at which it is raised
  const Entity target = container.Get<Target>().value;
  if (!target.IsAlive()) return true;
  return DataAccess::UnitFactory::IsMelee(host) &&
         isBeyond(host.Get<Radius>().value + SLACK, container.Get<Source>().value, target);
}

static EntityMultiMap<Payload>& payloadsOf(World& world) {
  return world.GetEntities().Without<Disposing>().SharedMultiMap<Payload>();
}

// --- Preparations

PreparePayloadSystem::PreparePayloadSystem(World& world)
    : AEntitySetSystem(world), _payloads(payloadsOf(world)), _positions(world), _directions(world) {}

void PreparePayloadSystem::Update(float, Entity container) {
  Record(container).Set(Marker<PreparePayloadSystem>{});
  const auto payloads = copyOf(_payloads[{container}]);
  if (payloads->empty()) return;
  const Entity host = container.Get<PayloadContainer>().host;
  if (!host.IsEnabled<Instant>() && container.IsEnabled<Target>() && !container.Get<Target>().value.IsAlive()) return;

  const bool needsDirection = AttackDirectionUnpacker::Concerns(container, host);
  const bool needsPosition = AttackPositionUnpacker::Concerns(host);
  if (needsPosition) _positions.Decide(container, host);
  if (needsDirection) _directions.Decide(container, host);
  for (const Entity payload : payloads) {
    if (needsPosition) AttackPositionUnpacker::HandOn(container, payload);
    if (needsDirection) AttackDirectionUnpacker::HandOn(container, payload);
    payload.Remove<Target>();
  }
  container.Remove<Target>();
}

// --- Limits

static EntityQueryBuilder limitedShots(World& world) {
  return world.GetEntities().With<Projectile, Limit<int32_t>>().Without<PreparationType, Constructing, Disposing>();
}

MaxProjectilesUnpacker::MaxProjectilesUnpacker(World& world)
    : _flying(limitedShots(world).Without<Payload>().SharedMultiMap<CreatedBy>()),
      _admitted(limitedShots(world).With<Payload, Marker<MaxProjectilesUnpacker>>().SharedMultiMap<CreatedBy>()) {}

bool MaxProjectilesUnpacker::Admits(Entity host, Entity payload) const {
  const auto* limit = payload.TryGet<Limit<int32_t>>();
  if (!limit || limit->value <= 0) return true;
  // Below 0 when the limit was lowered while more shots than that were flying. Then one shot is let through as long as
  // none has been admitted in this step.
  const int left = limit->value - _flying.Count({host});
  const int admitted = _admitted.Count({host});
  if (left == 0 || (admitted > 0 && admitted >= left)) return false;
  payload.Set(Marker<MaxProjectilesUnpacker>{});
  return true;
}

// --- Attacks

UnpackPayloadSystem::UnpackPayloadSystem(World& world)
    : AEntitySetSystem(world), _payloads(payloadsOf(world)), _limits(world), _directions(world), _positions(world) {}

void UnpackPayloadSystem::Update(float, Entity container) {
  Record(container).Set<Disposing>();
  const auto payloads = copyOf(_payloads[{container}]);
  const Entity host = container.Get<PayloadContainer>().host;
  const bool isInstant = host.IsEnabled<Instant>(), isTargeted = !isInstant && container.IsEnabled<Target>();
  if (isTargeted && missesTarget(container, host)) {
    for (const Entity payload : payloads) Record(payload).Set<Disposing>();
    return;
  }

  const bool needsDirection = AttackDirectionUnpacker::Concerns(container, host);
  const bool needsPosition = AttackPositionUnpacker::Concerns(host);
  const bool isInChain = host.IsEnabled<EffectChain>();  // each effect of a chain appears where the one before it is
  if (needsDirection) _directions.Decide(container, host);
  if (needsPosition) _positions.Decide(container, host);
  if (isInChain && host.IsEnabled<Position>()) container.Set(host.Get<Position>());
  const bool hasMissed = isInstant && !host.IsEnabled<Skill>() && !container.IsEnabled<Position>();

  for (const Entity payload : payloads) {
    if (isTargeted) payload.Set(container.Get<Target>());
    if (hasMissed || (host.IsEnabled<Ranged>() && !_limits.Admits(host, payload)) || !CanKnock(payload)) {
      Record(payload).Set<Disposing>();
      continue;
    }
    if (needsDirection) AttackDirectionUnpacker::HandOn(container, payload);
    const bool isBlow = payload.Has<Damage>() || payload.Has<Knockback>();
    if (needsPosition && !isBlow) AttackPositionUnpacker::HandOn(container, payload);
    if (isInChain && container.IsEnabled<Position>()) payload.Set(container.Get<Position>());
    if (IsMarked<Payload, Disposing>(payload)) Record(payload).Set<Disposing>();
    Record(payload).Disable<Payload>();
  }
}

// A knock without a target is only there to be copied onto whoever stands in an area (see ClonePayloadsSystem). It
// leaves the world after this step, which is late enough for that.
bool UnpackPayloadSystem::CanKnock(Entity payload) {
  if (!payload.Has<Knockback>()) return true;
  const auto* target = payload.TryGet<Target>();
  return target && CanBeKnocked(target->value);
}

}  // namespace Systems
