#include "passives/NativeAuraDamageSystem.h"

#include "core/RND.h"
#include "data/Contracts.h"
#include "data/DamageExtensions.h"
#include "data/EntityExtensions.h"
#include "data/TimedStatuses.h"
#include "engine/draw/ParticleSystem.h"
#include "worlds/SceneObjectPool.h"

namespace Systems {

using namespace Data::Messages;

NativeAuraDamageSystem::NativeAuraDamageSystem(World& world)
    : AEntityMultiMapSystem(world),
      _auras(world.GetEntities()
                 .With<Aura, NativeTriggerProvider, ProjectileCollision, SceneRef<Engine::ParticleSystem>>()
                 .Without<Disposing>()
                 .AsMultiMap<Owner>()),
      _bodies(
          world.GetEntities().With<TargetType, Position, SceneRef<Engine::Collider>>().Without<Disposing>().AsSet()),
      _handlers(world.GetEntities().With<DataHandler>().Without<Disposing>().AsMultiMap<ChildSkill>()),
      _touches(
          world.Subscribe<ParticleTriggerMessage>([this](const ParticleTriggerMessage& message) { OnTouch(message); })),
      _saving(world.Subscribe<BeforeSaveMessage>([this](const auto&) {
        Run(0);  // for those who were touched since the last step
        BeginAnew();
      })),
      _restored(world.Subscribe<RestoredSessionMessage>([this](const auto&) { BeginAnew(); })) {}

void NativeAuraDamageSystem::BeginAnew() {
  RND chance = _world.Get<RND>();  // a copy: the run's own numbers stay as they are
  _world.GetEntities().With<Aura, SceneRef<Engine::ParticleSystem>>().Without<Disposing>().ForEach([&](Entity aura) {
    auto* particles = aura.Get<SceneRef<Engine::ParticleSystem>>().component.Get();
    const glm::vec3 velocity = toWorld(GetOrDefault<Velocity>(GetOrDefault<Owner>(aura).value).value);
    if (particles && particles->IsActiveAndEnabled())
      particles->Simulate(particles->lifetime[1], static_cast<uint32_t>(chance.Next(INT_MAX)), velocity);
  });
}

void NativeAuraDamageSystem::Update(float, const Owner& owner, Entity skill) {
  for (const Entity aura : (*_auras)[owner]) {
    if (std::ranges::count(_refreshed, aura) > 0) continue;
    _refreshed.push_back(aura);
    Refresh(aura, skill.Get<TargetType>());
  }
}

void NativeAuraDamageSystem::Refresh(Entity aura, const TargetType& targets) {
  auto* particles = aura.Get<SceneRef<Engine::ParticleSystem>>().component.Get();
  if (!particles) return;
  while (particles->GetTriggerCount() > 0) particles->RemoveTrigger(particles->GetTriggerCount() - 1);
  const Engine::Bounds bounds = particles->GetBounds();
  const glm::vec3 centre = bounds.GetCenter(), reach = bounds.GetExtents() + Const::MAX_ENEMY_RADIUS;
  const auto mask = static_cast<uint32_t>(aura.Get<NativeTriggerProvider>().layerMask);
  const auto& collided = aura.Get<ProjectileCollision>().collided;
  for (const Entity unit : _bodies->GetEntities()) {
    const glm::vec3 way = glm::abs(toWorld(unit.Get<Position>().value) - centre);
    if (way.x > reach.x || way.z > reach.z || !unit.Get<TargetType>().MatchTeam(targets)) continue;
    auto* collider = unit.Get<SceneRef<Engine::Collider>>().component.Get();
    if (collider && collider->IsActiveAndEnabled() && mask >> collider->GetObject().layer & 1 &&
        !collided.Contains(unit))
      particles->SetTrigger(particles->GetTriggerCount(), *collider);
  }
}

// Particles tell of their contacts between two fixed steps, so changes are made at once.
void NativeAuraDamageSystem::OnTouch(const ParticleTriggerMessage& message) {
  auto& particles = message.particleSystem->GetComponent<Engine::ParticleSystem>();
  const Entity aura = message.entity;
  for (const auto& [place, collider] : particles.GetContacts()) {
    const Entity unit = collider ? Managers::entityOf(*collider) : Entity{};
    auto& collision = aura.Get<ProjectileCollision>();
    if (!unit.IsAlive() || !collision.collided.Add(unit)) continue;
    const Entity reset = _world.CreateEntity();
    reset.Set(ProjectileCollisionReset{aura, unit});
    reset.Set(Lifetime{collision.hitCooldown.Get()});
    reset.Set(Expiring{});
    particles.RemoveTrigger(*collider);
    _touched.push_back({aura.Get<Owner>().value, unit});
  }
}

void NativeAuraDamageSystem::PostUpdate(float, const Owner& owner) {
  _units.clear();
  for (const Touch& touch : _touched)
    if (touch.owner == owner.value && touch.unit.IsAlive()) _units.push_back(touch.unit);
  if (_units.empty()) return;
  for (const Entity skill : copyOf((*MultiMap)[owner]))
    for (const Entity handler : copyOf((*_handlers)[{skill}])) Apply(handler, skill, owner.value);
}

void NativeAuraDamageSystem::Apply(Entity handler, Entity skill, Entity owner) {
  if (handler.Get<HandlerType>() == HandlerType::Damage) return Hurt(handler, skill, owner);
  switch (handler.Get<Stat>()) {
    case Stat::AttackSpeed:
      return ChangeStat<AttackSpeedStatus>(handler, skill, owner);
    case Stat::Speed:
      return ChangeStat<MoveSpeedStatus>(handler, skill, owner);
    default:
      throw Engine::NotImplementedError("An aura changes nothing but speeds");
  }
}

void NativeAuraDamageSystem::Hurt(Entity handler, Entity skill, Entity owner) {
  const Entity container = CreateDamageContainer(skill, owner);
  for (const Entity unit : _units)
    PayloadDamageUponContainer(container, unit, handler.Get<Attack>().damage, handler.Get<DamageType>());
}

template <class TStatus>
void NativeAuraDamageSystem::ChangeStat(Entity handler, Entity skill, Entity owner) {
  const auto& [value, isPercentage] = handler.Get<Bonus>();
  const TStatus status{isPercentage ? value * 0.01f : value.Get(), isPercentage};
  const float time = handler.Get<Lifetime>().value;
  for (const Entity unit : _units)
    giveForAWhile<TStatus>(_world, {status, skill, owner, unit, time, StatusBehaviour::Refresh});
}

}  // namespace Systems
