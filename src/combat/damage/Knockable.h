#pragma once

#include "data/CoreComponents.h"

namespace Systems {

// Bosses, the player and whoever charges stand firm.
inline bool CanBeKnocked(Data::Entity unit) {
  using namespace Data::Components;
  return !unit.IsEnabled<Constructing>() && unit.IsEnabled<KnockbackReceiver>() &&
         unit.Get<KnockbackReceiver>().enabled;
}

}  // namespace Systems
