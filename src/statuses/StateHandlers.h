#pragma once
// Statuses that put their unit into a state: stunned, or safe from all damage.

#include "statuses/StatusSystem.h"

namespace Systems {

struct StunnedHandler final : IStatusHandler {
  explicit StunnedHandler(World&) {}
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;
  void OnRestored(Entity status) override { OnAdded(status); }  // older files don't say who stuns
};

// Only heals reach the unit's health.
struct InvincibleHandler final : IStatusHandler {
  explicit InvincibleHandler(World&) {}
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;
};

}  // namespace Systems
