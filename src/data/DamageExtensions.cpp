#include "data/DamageExtensions.h"

#include "data/CoreComponents.h"
#include "ecs/Assembly.h"

namespace Data {

using namespace Components;

Entity CreateDamageContainer(Entity createdBy, Entity source) {
  return Norvec::assemble(createdBy.GetWorld()->CreateEntity(), [&](Entity container) {
    container.Set(CreatedBy{createdBy});
    if (source) container.Set(Source{source});
    container.Set<AcceptsModifications>();
    container.Set(PayloadContainer{});
  });
}

Entity PayloadDamageUponContainer(Entity container, Entity target, float damage, DamageType type) {
  return Norvec::assemble(container.GetWorld()->CreateEntity(), [&](Entity payload) {
    payload.Set(container.Get<CreatedBy>());
    if (const auto* source = container.TryGet<Source>()) payload.Set(*source);
    payload.Set(Target{target});
    payload.Set(Damage{damage, type});
    payload.Set<AcceptsModifications>();
    payload.Set(Payload{container});
  });
}

Entity PayloadDamageUpon(Entity createdBy, Entity source, Entity target, float damage, DamageType type) {
  return PayloadDamageUponContainer(CreateDamageContainer(createdBy, source), target, damage, type);
}

namespace Detail {

Bridge findBridge(Entity unit) { return unit.Has<IDamageBridge>() ? unit.GetHolder<IDamageBridge>() : nullptr; }

void removeBridge(Entity unit, const IDamageBridge& like) {
  Bridge newer, bridge = findBridge(unit);
  while (bridge && !(*bridge == like)) {
    newer = bridge;
    bridge = bridge->GetOldBridge();
  }
  if (!bridge) return;
  const Bridge older = bridge->GetOldBridge();
  if (newer) {
    newer->SetOldBridge(older);
  } else if (older) {
    unit.Set<IDamageBridge>(older);
  } else {
    unit.Remove<IDamageBridge>();
  }
}

}  // namespace Detail

void AddHealBridge(Entity unit) { unit.Set<IDamageBridge>(std::make_shared<HealBridge>(Detail::findBridge(unit))); }
void RemoveHealBridge(Entity unit) { Detail::removeBridge(unit, HealBridge(nullptr)); }

}  // namespace Data
