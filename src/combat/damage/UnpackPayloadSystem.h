#pragma once
// Opens the containers in which attacks keep what they do to the world. From then on the payloads act: as damage,
// knocks, shots, effects, statuses or messages. Those that may not act leave the world with their container.

#include "combat/damage/AttackPlacing.h"
#include "data/EntityExtensions.h"
#include "data/Interactions.h"
#include "data/Projectiles.h"

namespace Systems {

// Tells the payloads of an attack that is still being prepared where it will take place, so that this can be shown. The
// target may change until the attack begins: nobody keeps it.
class PreparePayloadSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<PayloadContainer, Preparing>, Without<Marker<PreparePayloadSystem>, Payload, Disposing>>;
  explicit PreparePayloadSystem(World& world);

 protected:
  void Update(float, Entity container) override;

 private:
  EntityMultiMap<Payload>& _payloads;
  const AttackPositionUnpacker _positions;
  const AttackDirectionUnpacker _directions;
};

// Keeps a skill from having more shots in play than their kind allows.
class MaxProjectilesUnpacker {
 public:
  explicit MaxProjectilesUnpacker(World& world);
  bool Admits(Entity host, Entity payload) const;

 private:
  EntityMultiMap<CreatedBy>& _flying;
  EntityMultiMap<CreatedBy>& _admitted;  // in this step
};

class UnpackPayloadSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<PayloadContainer>, Without<Payload, Disposing, Preparing, WaitingInteraction>>;
  explicit UnpackPayloadSystem(World& world);

 protected:
  void Update(float, Entity container) override;

 private:
  static bool CanKnock(Entity payload);

  EntityMultiMap<Payload>& _payloads;
  const MaxProjectilesUnpacker _limits;
  const AttackDirectionUnpacker _directions;
  const AttackPositionUnpacker _positions;
};

}  // namespace Systems
