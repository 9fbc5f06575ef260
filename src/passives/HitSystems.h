#pragma once
// Passive skills that answer to damage on its way to a unit: those of whoever deals it put a status on the unit or set
// the ground on fire, those of the unit itself let it miss or send it back.

#include "core/RND.h"
#include "passives/Bonuses.h"
#include "passives/OutputSystem.h"
#include "statuses/StatusManager.h"

namespace Systems {

using DamageUnderway = Filters<With<Damage>, Without<Payload, WaitingInteraction, Evaded, Disposing>>;

// --- What the skills of the attacker do, each to hits of its own kind. Each passive skill has one status on a unit,
// which lasts longer with each further hit.

template <class TPassive>
class AHitStatusSystem : public AOutputSystem<TPassive, Damage> {
 public:
  using Query = Filters<With<Source, CreatedBy>, DamageUnderway>;
  using AOutputSystem<TPassive, Damage>::AOutputSystem;
};

// Fires don't light fires.
struct FireBurnsSystem final : AHitStatusSystem<FireBurns> {
  using AHitStatusSystem::AHitStatusSystem;
  void Change(Entity hit, Entity passive) override;
};

// The one status that healing brings about, too.
// Mechanic::Slow
struct SlowingSystem final : AHitStatusSystem<FreezeData> {
  using AHitStatusSystem::AHitStatusSystem;
  void Change(Entity hit, Entity passive) override;
};

// Each hit lights a fire of its own, but not those that it hands on to others around, nor those of such a fire.
struct BurningGroundSystem final : AHitStatusSystem<BurningGroundData> {
  using AHitStatusSystem::AHitStatusSystem;
  void Change(Entity hit, Entity passive) override;
};

struct StunSystem final : AHitStatusSystem<StunData> {
  using AHitStatusSystem::AHitStatusSystem;
  void Change(Entity hit, Entity passive) override;
};

// --- What the skills of either side do to any hit

template <class... TPassive>
class AHitSystem : public AEntitySetSystem {
 public:
  using Query = Filters<With<Target>, DamageUnderway>;
  explicit AHitSystem(World& world)
      : AEntitySetSystem(world),
        _passives(queryOf<Filters<With<TPassive...>, InPlay>>(world).template SharedMultiMap<Owner>()) {}

 protected:
  virtual void Change(Entity hit, Entity unit) = 0;  // that was hit
  std::span<const Entity> PassivesOf(Entity unit) const { return _passives[{unit}]; }

 private:
  void Update(float, Entity hit) final {
    if (const Entity unit = hit.Get<Target>().value; unit.IsAlive()) Change(hit, unit);
  }

  EntityMultiMap<Owner>& _passives;
};

// The unit gets out of the way.
struct EvasionSystem final : AHitSystem<Evasion, Bonus, PseudoRandom, DamageType> {
  using AHitSystem::AHitSystem;
  void Change(Entity hit, Entity unit) override;
};

// Whoever hurts the unit is hurt in the next step. That isn't sent back again.
struct ReflectDamageSystem final : AHitSystem<ReflectDamage, Bonus, DamageType> {
  using AHitSystem::AHitSystem;
  void Change(Entity hit, Entity unit) override;
};

// From the next step on, whom the attacker has hurt once takes more damage from everybody, while the skill is in play.
class FragilitySystem final : public AHitSystem<Ecs::Markable<float, Fragility>> {
 public:
  explicit FragilitySystem(World& world);

 private:
  void PreUpdate(float) override { _asked.clear(); }
  void Change(Entity hit, Entity unit) override;

  const StatusManager<Fragility> _statuses;
  std::vector<std::pair<Entity, Entity>> _asked;      // in this step: skills, and units that will be fragile
  std::unique_ptr<EntityMultiMap<CreatedBy>> _given;  // statuses, by skill
  EntitySet& _skills;
  Subscription _left;  // skills have
};

// The nearer the attacker, the more it hurts. That takes the form of a fragility for the moment.
class DistanceDamageBonusSystem final : public AHitSystem<DistanceDamage, Bonus> {
 public:
  explicit DistanceDamageBonusSystem(World& world) : AHitSystem(world), _statuses(world) {}

 private:
  void Change(Entity hit, Entity unit) override;

  const StatusManager<Fragility> _statuses;
};

}  // namespace Systems
