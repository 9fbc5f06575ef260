#include "combat/projectiles/RaySystems.h"

#include "data/Drops.h"
#include "data/EntityExtensions.h"
#include "data/Messages.h"
#include "engine/scene/Layers.h"
#include "movement/Opponents.h"
#include "worlds/SceneObjectPool.h"

namespace Systems {

using glm::vec2;
using glm::vec3;

class UnpackEnableComponentSystem;

RayDamageSystem::RayDamageSystem(World& world)
    : AShotSystem(world), _units(Engine::Layers::mask(Global::Layers::UNITS)) {}

void RayDamageSystem::Update(float, Entity ray) {
  const Entity source = ray.Get<RaySource>().value.value;
  if (!IsLoaded(ray) || !source.IsAlive() || !source.Has<Position>()) return;
  const auto hits = Cast(source.Get<Position>().value, ray.Get<Position>().value, ray.Get<ProjectileCollision>().size);
  if (hits.empty()) return;
  const auto containers = ContainersOf(ray);
  for (const Engine::ColliderHit& hit : hits) {
    const Entity unit = Managers::entityOf(*hit.collider);
    if (unit.IsAlive() && Meets(ray, unit) &&
        Hit(ray, *containers, unit, {hit.point.x, hit.point.z * Const::UnZStretch}))
      return;
  }
}

std::span<const Engine::ColliderHit> RayDamageSystem::Cast(vec2 from, vec2 to, float radius) {
  const vec3 way = toWorld(to) - toWorld(from);
  const float distance = glm::length(way);
  const vec3 direction = distance > 1e-5f ? way / distance : vec3(0);
  const int count = Engine::Colliders::onWay(toWorld(from), direction, std::max(radius, 0.f), distance, _units, _hits);
  const auto hits = std::span(_hits).first(static_cast<size_t>(count));
  std::ranges::sort(hits, {}, &Engine::ColliderHit::distance);
  return hits;
}

// By how many ground units a beam is drawn nearer than its middle lies, so that it covers all whom it pierces, but not
// its source. Warnings lie on the floor.
static float coverOf(Entity ray, vec2 direction, float length) {
  const auto* collision = ray.TryGet<ProjectileCollision>();
  if (!collision || ray.Has<PreparationType>()) return 0;
  return std::abs(direction.y) * length / 2 + std::abs(direction.x) * (collision->size + Const::MAX_ENEMY_RADIUS);
}

DrawRaySystem::DrawRaySystem(World& world)
    : AEntityMultiMapSystem(world),
      _followers(world.GetEntities().With<Position>().Without<ProjectileLauncher>().AsMultiMap<RaySource>()),
      _exploded(world.Subscribe<Messages::StartedExplosionMessage>(
          [this](const auto& message) { CutLoose(message.entity); })) {}

void DrawRaySystem::Init() {
  _removed = MultiMap->EntityRemoved.Subscribe([this](Entity ray) { LinkFollowers(ray); });
}

void DrawRaySystem::PreUpdate(float, const RaySource& source) {
  const Entity holder = source.value.value;
  const Position* position = holder.TryGet<Position>();
  _start = position ? std::optional(position->value) : std::nullopt;
  _radius = radiusOf(holder);
}

void DrawRaySystem::Update(float, const RaySource&, Entity ray) {
  auto* sprite = ray.Get<SceneRef<Engine::SpriteRenderer>>().component.Get();
  auto* object = ray.Get<ScenoComponent>().object.Get();
  if (!sprite || !object) return;
  const vec2 way = _start ? ray.Get<Position>().value - *_start : vec2(0);
  const bool isWarning = ray.Has<PreparationType>();
  const float length = std::max(glm::length(way) - (isWarning ? 0 : _radius), 0.f);
  sprite->size.x = length;
  if (isWarning) sprite->order = -1;  // on the floor: all stand before it, its source as well
  if (length == 0) return;
  // The sprite lies on the ground, its middle half the way back from the ray's end.
  const vec2 direction = glm::normalize(way), middle = -0.5f * length * direction;
  const float nearer = coverOf(ray, direction, length) / 2;  // toward the camera, so nothing moves in the picture
  Engine::Transform& place = sprite->GetTransform();
  place.SetLocalPosition({middle.x, nearer * Const::ZStretch, middle.y - nearer});
  place.SetLocalEulerAngles({90, 0, glm::degrees(std::atan2(way.y, way.x))});
  object->transform.SetLocalScale({1, 1, Const::ZStretch});
}

void DrawRaySystem::CutLoose(Entity exploding) {
  _isCutting = true;
  for (const Entity ray : copyOf((*MultiMap)[{Source{exploding}}])) {
    ray.Disable<RaySource>();
    const auto* time = ray.TryGet<Ecs::Markable<float, Explosive>>();
    if (time && time->value > 0) {  // it lives on by itself, but not for long
      ray.Disable<Ecs::Markable<Target, Acceleration>>();
      const Lifetime* lifetime = ray.TryGet<Lifetime>();
      Expiring* lived = ray.TryGet<Expiring>();
      if (lifetime && lived) lived->time.Set(std::max(lived->time.Get(), lifetime->value - time->value));
    } else {  // it is held again once the explosion is over
      Mark<UnpackEnableComponentSystem, RaySource>(ray);
      ray.SetDisabled(WaitingInteraction{AbortBehaviour::None});
      _world.Publish(Messages::WaitingMessage{exploding, ray, InteractionStep::Finished});
    }
  }
  _isCutting = false;
}

void DrawRaySystem::LinkFollowers(Entity gone) {
  const RaySource* source = gone.TryGet<RaySource>();
  if (_isCutting || !source) return;
  const auto followers = copyOf((*_followers)[{Source{gone}}]);
  if (followers->empty()) return;
  Entity holder = source->value.value;
  while (holder.Has<Disposing>() && holder.Has<RaySource>()) holder = holder.Get<RaySource>().value.value;
  for (const Entity ray : followers) {
    ray.Get<RaySource>().value.value = holder;
    ray.NotifyChanged<RaySource>();
  }
}

ChainSystem::ChainSystem(World& world)
    : AEntitySetSystem(world),
      _newest(world.GetEntities()
                  .With<Marker<ChainSystem>, Chained, Ray, Projectile>()
                  .Without<Disposing>()
                  .AsMultiMap<CreatedBy>()) {}

void ChainSystem::Update(float, Entity ray) {
  const int sequence = ray.Get<Chained>().sequenceId;
  for (const Entity before : copyOf((*_newest)[ray.Get<CreatedBy>()])) {
    if (before.Get<Chained>().sequenceId != sequence) continue;
    before.Set(RaySource{Source{ray}});
    before.Remove<Marker<ChainSystem>>();
  }
  ray.Set<Marker<ChainSystem>>();
}

}  // namespace Systems
