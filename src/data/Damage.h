#pragma once
// Damage on its way from an attack to a unit's health, and what decides how much of it arrives.

#include <typeinfo>

#include "core/SharedSet.h"
#include "data/TargetType.h"

// clang-format off
namespace Data::Components {

namespace Fight {
struct Damage    { ECS(512, 4096) MODIFIABLE Num amount; UnmanagedEnum<DamageType> type; };  // a payload
struct KnockedBy {
  ECS(32, 4096) SharedSet<EntityLink> knockers;
  KnockedBy Clone() const { return {knockers.Clone()}; }
};

namespace Attacks {
struct Knockback {
  ECS(256, 4096) Num speed, acceleration, maxSpeed;
  bool operator==(const Knockback& other) const {
    return speed.Get() == other.speed.Get() && acceleration.Get() == other.acceleration.Get() && maxSpeed.Get() == other.maxSpeed.Get();
  }
};
}  // namespace Attacks
using namespace Attacks;

namespace Armoring {
struct Armor { ECS(1024, 4096) MODIFIABLE Num value; };                  // taken off physical hits, of which at least 1 is left
struct IncomeDamageModifier { ECS(1024, 4096) MODIFIABLE Num percent; };  // change of everything but heals
}  // namespace Armoring
using namespace Armoring;

namespace Damaging {
struct DamageEntry { SAVED(Tuple) DamageType type{}; float amount{}; };
struct DamageAccumulator { ECS(1024, 4096) SAVED(Map) std::vector<DamageEntry> accumulated; };  // of this step, in order
struct Evaded {};  // a damage payload that the target evaded
}  // namespace Damaging
using namespace Damaging;

// Decides which entries reach a unit's health. The component on the unit is the newest bridge; each remembers the one it
// stands over, and the unit falls back to that when it is taken off.
namespace Contracts {
class IDamageBridge {
 public:
  ECS(1024, 4096)
  virtual ~IDamageBridge() = default;
  virtual std::shared_ptr<IDamageBridge> GetOldBridge() const = 0;
  virtual void SetOldBridge(std::shared_ptr<IDamageBridge> bridge) = 0;
  virtual bool Passes(const DamageEntry& entry) const = 0;
  // By kind: a restored run has copies of the bridges, and it makes no difference which of two alike is taken off.
  bool operator==(const IDamageBridge& other) const { return typeid(*this) == typeid(other); }
};
}  // namespace Contracts
using namespace Contracts;

namespace Damaging {
class DamageBridge final : public IDamageBridge {
 public:
  std::shared_ptr<IDamageBridge> GetOldBridge() const override { return nullptr; }
  void SetOldBridge(std::shared_ptr<IDamageBridge>) override {}
  bool Passes(const DamageEntry&) const override { return true; }
};
// Invulnerability: only heals pass.
class HealBridge final : public IDamageBridge {
 public:
  explicit HealBridge(std::shared_ptr<IDamageBridge> oldBridge) : _oldBridge(std::move(oldBridge)) {}
  std::shared_ptr<IDamageBridge> GetOldBridge() const override { return _oldBridge; }
  void SetOldBridge(std::shared_ptr<IDamageBridge> bridge) override { _oldBridge = std::move(bridge); }
  bool Passes(const DamageEntry& entry) const override { return entry.type == DamageType::Heal; }

 private:
  std::shared_ptr<IDamageBridge> _oldBridge;
};
}  // namespace Damaging

}  // namespace Fight
}  // namespace Data::Components
// clang-format on
