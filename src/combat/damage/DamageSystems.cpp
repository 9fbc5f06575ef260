#include "combat/damage/DamageSystems.h"

#include "data/EntityExtensions.h"
#include "data/Messages.h"
#include "data/Visuals.h"

namespace Systems {

static void deliver(const Damage& damage, Entity target) {
  if (damage.amount == 0 || !target.Has<DamageAccumulator>()) return;
  target.Get<DamageAccumulator>().accumulated.push_back({damage.type, damage.amount});
  target.Enable<DamageAccumulator>();
}

void ApplyDamageSystem::Update(float, Entity payload) {
  Record(payload).Set<Disposing>();
  const Entity target = GetOrDefault<Target>(payload).value;
  if (!target.IsAlive() || payload.Has<Evaded>()) return;
  deliver(payload.Get<Damage>(), target);
  if (payload.Has<Lucky>()) target.Set(payload.Get<Lucky>());
}

void ArmorSystem::Update(float, Entity unit) {
  if (!unit.IsEnabled<Armor>()) return;
  const float armor = unit.Get<Armor>().value;
  for (DamageEntry& hit : unit.Get<DamageAccumulator>().accumulated)
    if (hit.type == DamageType::Physical && hit.amount > 1) hit.amount = std::max(1.f, hit.amount - armor);
}

void IncomeDamageModifierSystem::Update(float, Entity unit) {
  if (!unit.IsEnabled<IncomeDamageModifier>()) return;
  const float percent = unit.Get<IncomeDamageModifier>().percent;
  if (percent == 0) return;
  for (DamageEntry& hit : unit.Get<DamageAccumulator>().accumulated)
    if (hit.type != DamageType::Heal) hit.amount = std::max(1.f, hit.amount * 0.01f * (percent + 100));
}

HealthSystem::HealthSystem(World& world) : AEntitySetSystem(world) {
  if (world.Has<IDamageVisualizer>()) _numbers = world.GetHolder<IDamageVisualizer>();
}

void HealthSystem::Update(float, Entity unit) {
  if (!unit.IsEnabled<Health>() || !unit.IsEnabled<IDamageBridge>()) return;
  const auto& bridge = unit.Get<IDamageBridge>();
  float heal = 0, damage = 0;
  auto& hits = unit.Get<DamageAccumulator>().accumulated;
  const auto hardest = std::ranges::max_element(hits, {}, &DamageEntry::amount);
  const float luck = GetOrDefault<Lucky>(unit).times;
  for (const DamageEntry& hit : hits) {
    if (!bridge.Passes(hit)) continue;
    (hit.type == DamageType::Heal ? heal : damage) += hit.amount;
    Show(unit, hit, &hit == &*hardest ? luck : 1);
  }
  hits.clear();
  if (damage <= 0) Record(unit).Disable<DamageAccumulator>();  // nobody was hurt
  if (luck > 1) unit.Remove<Lucky>();

  auto& health = unit.Get<Health>();
  const float before = health.current;
  health.current.Subtract(damage - heal);
  health.current.Set(std::clamp(health.current.Get(), 0.f, std::max(0.f, health.max.Get())));
  const float now = health.current;
  if (now == before) return;
  unit.NotifyChanged<Health>();
  _world.Publish(Messages::HealthChangedMessage{unit, before, now, heal, damage});
}

void HealthSystem::Show(Entity unit, const DamageEntry& hit, float luck) const {
  constexpr auto shown = static_cast<int>(DamageType::Physical) | static_cast<int>(DamageType::Magical);
  if (!(static_cast<int>(hit.type) & shown) || hit.amount < 1 || !_numbers || unit.Has<OutOfView>()) return;
  const Engine::SceneObject* view = TryGetSceneObject(unit);
  if (!view) return;
  const bool isEnemy = unit.Get<TargetType>().TeamValue() == TargetType::ENEMY;
  _numbers->Visualize(view->transform.GetPosition(), unit.Get<UnitAnimationInfo>().height, static_cast<int>(hit.amount),
                      isEnemy);
  if (auto* lucky = luck > 1 ? dynamic_cast<ILuckVisualizer*>(_numbers.Get()) : nullptr) lucky->ShowLuck(luck);
}

}  // namespace Systems
