#pragma once
// Statuses that put their unit into a state: stunned, or safe from all damage.

#include "statuses/StatusSystem.h"

namespace Systems {

// A unit is stunned for as long as any of its stuns lasts.
class StunnedHandler final : public IStatusHandler {
 public:
  explicit StunnedHandler(World& world);
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;

 private:
  EntityMultiMap<Owner>& _stuns;
};

// Only heals reach the unit's health.
struct InvincibleHandler final : IStatusHandler {
  explicit InvincibleHandler(World&) {}
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;
};

}  // namespace Systems
