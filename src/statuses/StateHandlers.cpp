#include "statuses/StateHandlers.h"

#include "data/DamageExtensions.h"
#include "data/SharedStates.h"

namespace Systems {

bool StunnedHandler::OnAdded(Entity status) {
  const Entity unit = ownerOf(status);
  if (!unit.IsAlive()) return false;
  hold<Stunned>(unit, status);
  return true;
}

void StunnedHandler::OnRemoved(Entity status) { letGo<Stunned>(ownerOf(status), status); }

bool InvincibleHandler::OnAdded(Entity status) {
  const Entity unit = ownerOf(status);
  if (!unit.Has<Health>()) return false;
  AddHealBridge(unit);
  return true;
}

void InvincibleHandler::OnRemoved(Entity status) {
  if (const Entity unit = ownerOf(status); unit.IsAlive()) RemoveHealBridge(unit);
}

}  // namespace Systems
