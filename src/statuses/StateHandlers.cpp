#include "statuses/StateHandlers.h"

#include "data/DamageExtensions.h"

namespace Systems {

StunnedHandler::StunnedHandler(World& world)
    : _stuns(world.GetEntities().With<Stun>().Without<Constructing, Disabled>().SharedMultiMap<Owner>()) {}

bool StunnedHandler::OnAdded(Entity status) {
  const Entity unit = ownerOf(status);
  if (!unit.IsAlive()) return false;
  unit.Set<Stunned>();
  return true;
}

void StunnedHandler::OnRemoved(Entity status) {
  const Entity unit = ownerOf(status);
  const auto isOver = [&](Entity stun) { return stun == status || stun.Has<Disposing>(); };
  if (std::ranges::all_of(_stuns[{unit}], isOver)) unit.Disable<Stunned>();
}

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
