#include "statuses/DamageOverTime.h"

#include "data/DamageExtensions.h"
#include "data/EntityExtensions.h"
#include "movement/PositionService.h"

namespace Systems {

static void hurt(Entity status, Entity unit, float damage) {
  PayloadDamageUpon(status, GetOrDefault<Source>(status).value, unit, damage, DamageType::Physical);
}

bool BurningHandler::OnAdded(Entity status) {
  return ownerOf(status).Has<DamageAccumulator>() && ADotHandler::OnAdded(status);
}

void BurningHandler::Tick(Entity status, float damage) { hurt(status, ownerOf(status), damage); }

bool GroundHandler::OnAdded(Entity status) {
  const Entity target = ownerOf(status);
  status.Remove<Owner>();
  if (!target.Has<Position>() || !target.Has<Radius>()) return false;
  status.Set(Position::Of(target.Get<Position>().value));
  status.Set(target.Get<Radius>());
  if (const auto* side = target.TryGet<TargetType>()) status.Set(*side);
  return true;
}

BurningGroundHandler::BurningGroundHandler(World& world) : _units(unitsOf(world)) {}

bool BurningGroundHandler::OnAdded(Entity status) { return status.Has<Position>() && ADotHandler::OnAdded(status); }

// Without a side of its own it burns those of its source, or everybody.
void BurningGroundHandler::Tick(Entity status, float damage) {
  const Entity source = GetOrDefault<Source>(status).value;
  if (!status.Has<TargetType>() && !source.IsAlive()) return;
  const auto* side = (status.Has<TargetType>() ? status : source).TryGet<TargetType>();
  const uint32_t targets = side ? side->TeamValue() : TargetType::ANY_TEAM;
  const ILocator& there =
      targets == TargetType::ANY_TEAM ? _units.EmptyFilter() : _units.MatchTargetType(static_cast<int>(targets), false);
  if (!there.TryGetAgentsInRadius(status.Get<Position>().value, status.Get<Radius>().value, Const::MAX_ENEMY_RADIUS,
                                  _found))
    return;
  for (const Entity unit : _found) hurt(status, unit, damage);
}

}  // namespace Systems
