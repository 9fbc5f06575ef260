#pragma once

#include "statuses/StatusManager.h"

namespace Systems {

// A shield flashes on the side where it is hit. Works right after damage was delivered, on the payloads that did it.
class ShieldFlashSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<WhenRemoved<Damage>, With<Target, DamageType>, Without<Payload>>;
  explicit ShieldFlashSystem(World& world);

 protected:
  void Update(float, Entity hit) override;

 private:
  EntityMultiMap<Owner>& _shields;
  const RowId _effect;
};

}  // namespace Systems
