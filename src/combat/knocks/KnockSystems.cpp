#include "combat/knocks/KnockSystems.h"

#include "combat/damage/Knockable.h"
#include "core/VectorUtils.h"
#include "data/DamageExtensions.h"
#include "data/EntityExtensions.h"
#include "data/Messages.h"
#include "data/SharedStates.h"
#include "movement/PositionService.h"
#include "worlds/WorldManager.h"

namespace Systems {

using glm::vec2;
using Managers::WorldManager;

namespace {

// The direction of the first of these that has one: the knock, its container, and what sent that; else the way from the
// sender to the target.
vec2 directionOfKnock(Entity knock) {
  if (const Direction* own = knock.TryGet<Direction>()) return own->value;
  const Entity container = GetOrDefault<Payload>(knock).owner;
  if (const Direction* sent = container.TryGet<Direction>()) return sent->value;
  const Entity host = GetOrDefault<PayloadContainer>(container).host;
  if (const Direction* flown = host.TryGet<Direction>()) return flown->value;
  const Entity sender = host.Has<Position>() ? host : GetOrDefault<Source>(container).value;
  const Position *here = sender.TryGet<Position>(), *there = GetOrDefault<Target>(knock).value.TryGet<Position>();
  return here && there ? there->value - here->value : vec2(0);
}

}  // namespace

PushForceSystem::PushForceSystem(World& world)
    : AEntitySetSystem(world), _units(unitsOf(world)), _shoves(world), _hurt(world) {}

void PushForceSystem::Update(float, Entity area) {
  const vec2 centre = area.Get<Position>().value;
  const float radius = area.Get<Radius>().value;
  const Entity source = area.Get<Source>().value;
  _units.EmptyFilter().ExecuteAround(centre, radius, [&](int id) {
    const Entity unit = _units.TryGetEntity(id);
    if (!unit || unit == source) return;
    _shoves.Add(unit, area, centre, radius, TargetType::ANY);
    Hurt(area, unit);
  });
}

void PushForceSystem::Hurt(Entity area, Entity unit) {
  const PushForce& force = area.Get<PushForce>();
  const TargetType* type = unit.TryGet<TargetType>();
  if (!type || !(type->TeamValue() & area.Get<TargetType>().value) || force.damage <= 0 || _hurt.Has(area, unit))
    return;
  const Entity creator = area.Get<CreatedBy>().value;  // none when it had died before the run was saved
  const Entity container = CreateDamageContainer(creator ? creator : area, area.Get<Source>().value);
  PayloadDamageUponContainer(container, unit, force.damage, force.damageType);
  _hurt.Set(area, unit, force.damagePeriod);
}

KnockAroundSystem::KnockAroundSystem(World& world)
    : AEntitySetSystem(world),
      _units(unitsOf(world)),
      _shoves(world),
      _knocks(world.GetEntities().With<Target, Marker<KnockingAround>>().Without<Disposing>().AsSet()) {}

void KnockAroundSystem::Run(float dt) {
  AEntitySetSystem::Run(dt);
  for (const Entity knock : copyOf(_knocks->GetEntities()))  // also when nobody knocks around, but areas push
    if (!knock.Has<Knockback>()) Finish(knock);
}

void KnockAroundSystem::Update(float dt, Entity unit) {
  if (dt <= 0 || unit.Get<Velocity>().value.Get() == vec2(0)) return;
  const float reach = unit.Get<RVOAgent>().radius + Const::MAX_ENEMY_RADIUS;
  _units.EmptyFilter().ExecuteAround(unit, reach, [&](int own, int id) {
    if (const Entity other = id == own ? Entity() : _units.TryGetEntity(id)) _shoves.Add(other, unit);
  });
}

void KnockAroundSystem::Finish(Entity knock) {
  const Direction* direction = knock.TryGet<Direction>();
  if (!direction) {  // pushed from all sides
    knock.Set<Disposing>();
    return;
  }
  auto [braking, maxSpeed] = knock.Get<Acceleration>();
  const Entity unit = knock.Get<Target>().value;
  if (unit.IsEnabled<Controlled>() && unit.IsEnabled<Acceleration>()) {  // it is flying already
    braking.Set(std::max(braking.Get(), unit.Get<Acceleration>().value.Get()));
    maxSpeed.Set(std::max(maxSpeed.Get(), unit.Get<Acceleration>().maxSpeed.Get()));
  }
  knock.Set(Knockback{glm::length(direction->value), braking.Get(), maxSpeed.Get()});
  knock.Remove<Acceleration>();
}

ApplyKnockbackSystem::ApplyKnockbackSystem(World& world)
    : AEntitySetSystem(world),
      _blockExecution(world.Get<RecordManager>()),
      _stopped(world.GetEntities().With<WallHit, Velocity, Acceleration>().WhenRemoved<Controlled>().AsSet()),
      _stuns(world.GetEntities()
                 .With<Expiring, Lifetime, Marker<ApplyKnockbackSystem>>()
                 .Without<Disposing>()
                 .AsMultiMap<Owner>()),
      _wallHit(_stopped->EntityAdded.Subscribe([this](Entity unit) { OnWallHit(unit); })),
      _throwing(world.Subscribe<ThrowMessage>([this](const ThrowMessage& message) { _thrown.push_back(message); })) {}

void ApplyKnockbackSystem::Run(float dt) {
  _flying.clear();
  AEntitySetSystem::Run(dt);
  if (_thrown.empty()) return;
  for (const auto& [unit, direction, knockback] : _thrown) Attempt([&] { Throw(unit, direction, knockback); });
  _thrown.clear();
  PlayBack();
}

void ApplyKnockbackSystem::Update(float, Entity knock) {
  Record(knock).Set<Disposing>();
  Throw(GetOrDefault<Target>(knock).value, directionOfKnock(knock), knock.Get<Knockback>());
}

void ApplyKnockbackSystem::Throw(Entity unit, vec2 way, const Knockback& knockback) {
  const vec2 push = directionOf(way) * knockback.speed.Get();
  if (!unit.IsAlive() || unit.IsEnabled<Dying>() || !CanBeKnocked(unit) || push == vec2(0)) return;
  Num2& velocity = unit.Get<Velocity>().value;
  if (std::ranges::find(_flying, unit) == _flying.end()) {
    _flying.push_back(unit);
    velocity.Set(push);
    unit.Set(Acceleration{knockback.acceleration, knockback.maxSpeed});
  } else {  // as far as one push after the other would: the way grows with the square of the speed
    const vec2 before = velocity, sum = before + push;
    const float speed = std::hypot(glm::length(before), glm::length(push));
    velocity.Set(directionOf(sum) * std::min(speed, glm::length(sum)));
    Acceleration& braking = unit.Get<Acceleration>();
    braking.value.Set(std::max(braking.value.Get(), knockback.acceleration.Get()));
    braking.maxSpeed.Set(std::max(braking.maxSpeed.Get(), knockback.maxSpeed.Get()));
  }
  hold<Controlled>(unit, unit);
  unit.Set<Pushed>();
  if (unit.IsEnabled<Casting>()) return;
  const Subscription blocked = _blockExecution.Open();
  _world.Publish(Messages::AbortedMessage{unit});
}

void ApplyKnockbackSystem::OnWallHit(Entity unit) {
  _stopped->Complete();
  if (unit.IsEnabled<Casting>()) return;
  const float time = -glm::length(unit.Get<Velocity>().value.Get()) / unit.Get<Acceleration>().value;
  Stun(unit, std::isfinite(time) ? std::max(time, 0.f) : 0);
}

void ApplyKnockbackSystem::Stun(Entity unit, float seconds) {
  if (const auto stuns = (*_stuns)[{unit}]; !stuns.empty()) {
    Num &end = stuns[0].Get<Lifetime>().value, &time = stuns[0].Get<Expiring>().time;
    end.Set(std::max(end - time, seconds));
    time.Set(0);
    return;
  }
  const Entity stun = _world.CreateEntity();
  stun.Set(Owner{unit});
  stun.Set(Lifetime{seconds});
  stun.Set(Expiring{});
  stun.Set<Marker<ApplyKnockbackSystem>>();
  hold<Busy>(unit, stun);
}

}  // namespace Systems
