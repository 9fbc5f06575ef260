#pragma once
// Passive skills that answer to what happens in a run: hits, deaths, pickups, victory.

#include "combat/knocks/Blocks.h"
#include "data/Messages.h"
#include "passives/Bonuses.h"
#include "statuses/StatusManager.h"

namespace Systems {

// Listens to the message only while any of its skills are in play.
template <class TMessage>
class AAnswerSystem : public AStandingBonusSystem {
 public:
  using AStandingBonusSystem::AStandingBonusSystem;
  void Init() override {
    AStandingBonusSystem::Init();
    if (Set->Count() > 0) Add({});
  }

 protected:
  virtual void On(const TMessage& message) = 0;

 private:
  void Add(Entity) final {
    if (!_heard) _heard = _world.Subscribe<TMessage>([this](const TMessage& message) { On(message); });
  }
  void Remove(Entity) final {
    if (Set->Count() == 0) _heard = {};
  }

  Subscription _heard;
};

// A shot hurts more with each further hit.
// Mechanic::PerHitBonus
class ProjectileCollisionDamageIncreaseSystem final : public AAnswerSystem<Messages::ProjectileHitMessage> {
 public:
  using Query = Filters<With<Owner, Bonus, Skill, PerCollisionBonus>, InPlay>;
  explicit ProjectileCollisionDamageIncreaseSystem(World& world);

 private:
  void On(const Messages::ProjectileHitMessage& message) override;

  // What the shot still carries. What its earlier hits of this step deliver looks the same until the step ends.
  std::span<const Entity> LoadOf(Entity shot);

  EntityMultiMap<PayloadContainer>& _containers;
  EntityMultiMap<Payload>& _payloads;
  Entity _lastShot;  // and when it hit, with what it carried then
  float _lastTime = -1;
  std::vector<Entity> _load;
};

// A pickup of one kind does more for whoever collects it.
// Mechanic::PickupsBoostBonus
class PickupBoostSystem final : public AAnswerSystem<Messages::DropCollectingMessage> {
 public:
  using Query = Filters<With<Bonus, PickupsBoost, PickupType>, InPlay>;
  using AAnswerSystem::AAnswerSystem;

 private:
  void On(const Messages::DropCollectingMessage& message) override;
};

// For a while after each pickup, its collector hurts more.
// Mechanic::DamageOnDropCollection
class OnDropCollectionDamageBonusSystem final : public AAnswerSystem<Messages::DropCollectedMessage> {
 public:
  using Query = Filters<With<Markable<float, Lifetime>, Owner, Bonus, DamageOnDropCollection>, InPlay>;
  using AAnswerSystem::AAnswerSystem;

 private:
  void On(const Messages::DropCollectedMessage& message) override;
};

// Each death on the other side heals.
class HealOnEnemyDeathBonusSystem final : public AAnswerSystem<Messages::DiedMessage> {
 public:
  using Query = Filters<With<Owner, TargetType, Bonus, HealOnEnemyDeath>, InPlay>;
  using AAnswerSystem::AAnswerSystem;

 private:
  void On(const Messages::DiedMessage& message) override;
};

// When the run is won, all enemies that are left die.
class KillEnemiesOnVictorySystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Skill, KillEnemiesOnVictory>, InPlay>;
  explicit KillEnemiesOnVictorySystem(World& world);

 private:
  Subscription _ended;
};

// Saves its owner from death, and protects him for a moment. Then it has to cool.
class ShieldOnDeathSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<ShieldOnDeath, Skill, Cooldown, Owner>, Without<Cooling>, InPlay>;
  explicit ShieldOnDeathSystem(World& world) : AEntitySetSystem(world), _shields(world) {}

 private:
  void Update(float dt, Entity skill) override;

  const StatusManager<Fight::Statuses::Shield> _shields;
};

// Enemies that its owner knocks about are hurt again and again.
class KnockAroundDamageSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Target, Direction, KnockedBy>, Without<Disposing>>;
  explicit KnockAroundDamageSystem(World& world);

 private:
  void Update(float dt, Entity knock) override;

  EntityMultiMap<Owner>& _skills;
  const Blocks<KnockAroundDamageSystem> _blocks;
};

}  // namespace Systems
