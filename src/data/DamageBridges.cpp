#include "data/DamageBridges.h"

namespace Data::Detail {

using Components::IDamageBridge;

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

}  // namespace Data::Detail
