#pragma once
// Circles that hand the payloads of one attack on to everybody inside.

#include "assets/Passives.h"
#include "data/Cloners.h"
#include "data/Interactions.h"
#include "data/MovementContracts.h"
#include "data/Projectiles.h"
#include "data/Systems.h"

namespace Data::Components::Fight::Feats {
struct CircleAreaExpansion {
  Num startRadius, endRadius, duration, elapsedTime;
};
}  // namespace Data::Components::Fight::Feats

namespace Systems {

// A circle that grows over time. In each step it releases copies of the payloads that wait for it, to act within the
// circle as large as it is then; when it has grown, the payloads themselves.
class ExpandCircleAreaSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<CircleAreaExpansion>, Without<Disposing, Payload>>;
  explicit ExpandCircleAreaSystem(World& world);
  void Init() override;

 protected:
  void Update(float dt, Entity area) override;

 private:
  EntityMultiMap<PayloadContainer>& _containers;
  EntityMultiMap<Payload>& _payloads;
  PayloadCloner _cloner;
};

// Gives everybody of the right side copies of the payloads, once. The unit that the attack has hit already gets none.
class ClonePayloadsSystem final : public AEntitySetSystem {
 public:
  using Query =
      Filters<With<ClonePayloads, Position, CircleArea>, Without<Disposing, WaitingInteraction, Payload, Owner>>;
  explicit ClonePayloadsSystem(World& world);

 protected:
  void Update(float, Entity area) override;

 private:
  struct Spread {
    Entity damage;  // that brought it about
    float mult;
    std::span<const Entity> payloads;
    glm::vec2 centre;
  };
  void HandOn(const Spread& spread, Entity unit);
  void HandOn(const Spread& spread, Entity payload, Entity unit);

  const ILocator& _units;
  IgnoreComponentCloner<Damage, Payload> _cloner;  // of damage; each copy has its own, and isn't packed
};

}  // namespace Systems
