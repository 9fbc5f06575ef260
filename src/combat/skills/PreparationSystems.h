#pragma once
// Warn of attacks that take their time. While a unit prepares one it stands still, and an effect or a ray shows where
// it will strike. Then it strikes; unless something stops it first.

#include "combat/skills/TargetFinder.h"
#include "data/Markers.h"
#include "data/Projectiles.h"
#include "data/Systems.h"

namespace Systems {

class APreparationSystem : public AEntitySetSystem {
 public:
  using Query = Filters<NoCache, With<Preparing, PayloadContainer, Source>, Without<Disposing>>;
  void Init() override;

 protected:
  // `warnings` are those that the system has made. They reach so far when an attack has a direction but no goal.
  APreparationSystem(World& world, PreparationType type, float reach, EntityQueryBuilder warnings);

  virtual Entity MakeWarning(const SkillPreparationInfo& info) = 0;
  // In each step in which the unit goes on aiming at its enemy.
  virtual void Follow(Entity warning, Entity source, Entity enemy) = 0;

 private:
  using Halt = Ecs::Markable<EntityLink, Preparing>;  // of a unit that stands still: who holds it there

  void Describe(EntityQueryBuilder& query) override;
  void Update(float dt, Entity container) override;
  void Show(Entity container, Entity skill);
  void Strike(Entity container, Entity skill);
  void Begin(Entity container);
  void Abort(Entity container);
  void EndWarnings(Entity container);
  void Withdraw(Entity container);
  std::span<const Entity> WarningsOf(Entity container) const;
  static void LetGo(Entity unit);

  const PreparationType _type;
  const float _reach;
  const TargetFinder _targets;
  std::unique_ptr<EntityMultiMap<CreatedBy>> _warnings;  // by the host of their container, also while they end
  EntityMultiMap<Payload>& _payloads;
  std::unique_ptr<EntitySet> _haltedUnits;
  EntitySet& _striking;  // containers that wait for the arm to swing
  Subscription _begun, _ended, _letGo, _failed;
};

// Marks the place with an effect on the ground.
class EffectPreparationSystem final : public APreparationSystem {
 public:
  explicit EffectPreparationSystem(World& world);

 private:
  Entity MakeWarning(const SkillPreparationInfo& info) override;
  void Follow(Entity warning, Entity source, Entity enemy) override;
};

// Points there with a ray.
class RayPreparationSystem final : public APreparationSystem {
 public:
  explicit RayPreparationSystem(World& world);

 private:
  using KeepsAiming = Ecs::Markable<bool, RayPreparationSystem>;

  Entity MakeWarning(const SkillPreparationInfo& info) override;
  void Follow(Entity warning, Entity source, Entity enemy) override;
  static void SetUp(Entity ray);

  std::unique_ptr<EntitySet> _launched;
  Subscription _setUp;
};

}  // namespace Systems
