#pragma once
// The way of damage within a step: unpacked payloads add it to what their target has gathered, armour and the target's
// weakness change that, and what is left goes into health.

#include "data/Contracts.h"
#include "data/Damage.h"
#include "data/Interactions.h"
#include "data/Systems.h"

namespace Data::Components::Fight::Damaging {
// A blow that chance has made so many times as hard; also on whom it has hit, until the step's damage is shown.
struct Lucky {
  float times = 1;
};
}  // namespace Data::Components::Fight::Damaging

namespace Systems {

// An IDamageVisualizer may also be one of these: it enlarges the last number, whose damage chance has multiplied by
// `times`.
class ILuckVisualizer {
 public:
  virtual void ShowLuck(float times) = 0;

 protected:
  ~ILuckVisualizer() = default;
};

struct ApplyDamageSystem final : AEntitySetSystem {
  using Query = Filters<With<Damage>, Without<Payload, WaitingInteraction, Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;

 protected:
  void Update(float, Entity payload) override;
};

// The units that were hit in this step. The three systems below share this set, since nearly all units have the
// components that each of them needs.
using Hurt = Filters<With<DamageAccumulator>, Without<Disposing>>;

// Neither armour nor a protection makes a hit smaller than 1. Armour leaves smaller hits as they are, an
// IncomeDamageModifier raises them to 1.

struct ArmorSystem final : AEntitySetSystem {
  using Query = Hurt;
  using AEntitySetSystem::AEntitySetSystem;

 protected:
  void Update(float, Entity unit) override;
};

struct IncomeDamageModifierSystem final : AEntitySetSystem {
  using Query = Hurt;
  using AEntitySetSystem::AEntitySetSystem;

 protected:
  void Update(float, Entity unit) override;
};

// Heals and damage of a step count together, so a heal can save from a blow that comes with it.
class HealthSystem final : public AEntitySetSystem {
 public:
  using Query = Hurt;
  explicit HealthSystem(World& world);

 protected:
  void Update(float, Entity unit) override;

 private:
  void Show(Entity unit, const DamageEntry& hit, float luck) const;

  Engine::Ref<IDamageVisualizer> _numbers;  // none without a screen
};

}  // namespace Systems
