#include "combat/damage/AttackPlacing.h"

#include "core/VectorUtils.h"
#include "data/Contracts.h"
#include "data/EntityExtensions.h"
#include "data/Messages.h"
#include "data/Persistence.h"
#include "data/Projectiles.h"
#include "data/Visuals.h"
#include "engine/draw/Camera.h"
#include "movement/Opponents.h"
#include "movement/PositionService.h"
#include "worlds/WorldManager.h"

namespace Systems {

using glm::vec2;
using Managers::WorldManager;

namespace {

// An instant attack is shown by its skill, but does its work through an entity of its own.
bool isInstantAttack(Entity host) { return host.IsEnabled<Instant>() && !host.IsEnabled<Skill>(); }

// The ground under the player's cursor, while there is one.
std::optional<vec2> findCursor() {
  World* input = WorldManager::GetWorld(Global::Worlds::INPUT);
  const Engine::Camera* camera = Engine::Camera::GetMain();
  if (!input || !camera) return {};
  const auto cursors = input->GetEntities().With<Data::Components::Input::Cursor>().SharedSet().GetEntities();
  const ICursor* cursor = cursors.empty() ? nullptr : cursors[0].Get<Data::Components::Input::Cursor>().cursor.Get();
  if (!cursor) return {};
  return toGround(camera->ViewportToWorld(cursor->GetViewportPosition()));
}

}  // namespace

// --- Directions

void AttackDirectionUnpacker::Decide(Entity container, Entity host) const {
  if (host.Has<Linear>() && container.Has<Source>())
    container.Set(Direction{Choose(host, container.Get<Source>().value)});
}

vec2 AttackDirectionUnpacker::Choose(Entity host, Entity source) const {
  if (const auto* angle = host.TryGet<FixedAngle>()) return turned({1, 0}, glm::radians(angle->value.Get()));
  if (host.Has<Marker<Velocity>>()) {  // where its owner goes, or went last
    const auto* last = source.TryGet<Ecs::Markable<vec2, Velocity>>();
    const auto* velocity = source.TryGet<Velocity>();
    const vec2 way = directionOf(last ? last->value : velocity ? velocity->value.Get() : vec2(0));
    if (way != vec2(0)) return way;
  }
  if (source.IsEnabled<LineOfSight>()) return source.Get<LineOfSight>().value;
  return _rnd.NextDirection();
}

void AttackDirectionUnpacker::HandOn(Entity container, Entity payload) {
  if (!container.IsEnabled<Direction>()) return;
  if (!payload.Has<Direction>()) payload.Set(container.Get<Direction>());
  if (!payload.IsEnabled<Deflekted>()) return;
  vec2& direction = payload.Get<Direction>().value;
  direction = turned(directionOf(direction), payload.Get<Deflekted>().angle);
}

// --- Positions

AttackPositionUnpacker::AttackPositionUnpacker(World& world)
    : _rnd(world.Get<RND>()),
      _units(unitsOf(world)),
      _autoAim(world.Get<AutoAim>().enabled),
      _autoAimSub(
          world.Subscribe<Messages::AutoAimMessage>([this](const auto& message) { _autoAim = message.enabled; })) {}

void AttackPositionUnpacker::Decide(Entity container, Entity host) const {
  if (!container.IsEnabled<Position>() && !host.Has<Position>()) {
    const Entity source = GetOrDefault<Source>(container).value;
    if (isInstantAttack(host)) {
      if (const auto place = PlaceInstant(container)) container.Set(Position::Of(*place));
    } else if (host.IsEnabled<Ranged>() && host.IsEnabled<Untargeted>() && !host.Has<Linear>()) {
      container.Set(Position::Of(PlaceAround(source, host)));
    } else if (!host.IsEnabled<Instant>()) {
      const bool isMelee = !host.IsEnabled<Ranged>();
      const Entity holder = isMelee && container.Has<Target>() ? container.Get<Target>().value : source;
      if (const auto* place = holder.TryGet<Position>()) container.Set(*place);
    }
  }
  if (container.IsEnabled<Position>() && host.Has<TopDown>())
    container.Set(Position::Of(container.Get<Position>().value, host.Get<TopDown>().initialHeight));
}

// Somewhere between the source's body and the reach of the attack.
vec2 AttackPositionUnpacker::PlaceAround(Entity source, Entity host) const {
  const float reach = host.Has<Radius>() ? host.Get<Radius>().value.Get() : 0;
  const vec2 direction = _rnd.NextDirection();
  const auto* place = source.TryGet<Position>();
  if (!place) return direction * (reach > 0 && std::isfinite(reach) ? _rnd.Next(reach) : 1);
  const float nearest = radiusOf(source) + 1;
  return place->value + direction * (reach > nearest && std::isfinite(reach) ? _rnd.Next(nearest, reach) : nearest);
}

// Nothing when there is no place for the attack, which then has no effect.
std::optional<vec2> AttackPositionUnpacker::PlaceInstant(Entity container) const {
  const Entity source = GetOrDefault<Source>(container).value, skill = GetOrDefault<CreatedBy>(container).value;
  if (!source.Has<Position>() || source.Has<Dying>() || !skill.Has<Instant>()) return {};
  const auto& attack = skill.Get<Instant>();
  const vec2 centre = source.Get<Position>().value;
  const float body = radiusOf(source);
  if (const auto* direction = container.TryGet<Direction>())
    return centre + direction->value * _rnd.Next(body + attack.minDistance, body + attack.maxDistance);
  if (!_autoAim && skill.Has<Aimed>() && source.Has<PlayerComponent>())
    if (const auto cursor = findCursor()) return cursor;
  const float reach = body + (skill.Has<Radius>() ? skill.Get<Radius>().value.Get() : 0);
  if (!attack.randomTarget) return PlaceAtEnemy(source, skill, reach);

  auto found = ListPool<Entity>::Claim();
  const auto& locator = _units.MatchTargetType(static_cast<int>(skill.Get<TargetType>().TeamValue()), true);
  if (!locator.TryGetAgentsInRadius(centre, reach, Const::MAX_ENEMY_RADIUS, *found)) return {};
  return _rnd.Element(*found).Get<Position>().value;
}

// The place of the nearest enemy. One that the crowd knows may be beyond the reach, others may not.
std::optional<vec2> AttackPositionUnpacker::PlaceAtEnemy(Entity source, Entity skill, float reach) const {
  if (const Entity known = closestEnemyOf(_units, source)) return known.Get<Position>().value;
  const auto side = static_cast<int>(skill.Get<TargetType>().TeamValue());
  const Entity nearest = findClosestEnemy(_units, source, _units.MatchTargetType(side, true));
  if (!nearest) return {};
  const vec2 place = nearest.Get<Position>().value;
  if (glm::distance(place, source.Get<Position>().value) > reach + radiusOf(nearest)) return {};
  return place;
}

void AttackPositionUnpacker::HandOn(Entity container, Entity payload) {
  if (container.IsEnabled<Position>() && !payload.Has<Position>()) payload.Set(container.Get<Position>());
  if (container.IsEnabled<Offset>() && payload.Has<Position>())
    payload.Get<Position>().value += container.Get<Offset>().value;
}

}  // namespace Systems
