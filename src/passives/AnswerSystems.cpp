#include "passives/AnswerSystems.h"

#include "data/DamageExtensions.h"
#include "data/Drops.h"
#include "data/EntityExtensions.h"
#include "data/Projectiles.h"
#include "data/TimedStatuses.h"
#include "statuses/ShownHandlers.h"

namespace Systems {

using namespace Messages;

// --- Hits

ProjectileCollisionDamageIncreaseSystem::ProjectileCollisionDamageIncreaseSystem(World& world)
    : AAnswerSystem(world),
      _containers(world.GetEntities()
                      .With<WaitingInteraction>()
                      .Without<AcceptsModifications, Disposing>()
                      .SharedMultiMap<PayloadContainer>()),
      _payloads(world.GetEntities().Without<AcceptsModifications, Disposing>().SharedMultiMap<Payload>()) {}

// A skill works on what its parent shoots, on what skills with all its trigger tags do, or on every shot of its owner.
static bool countsFor(Entity passive, Entity shot) {
  const Entity creator = GetOrDefault<CreatedBy>(shot).value;
  if (passive.Has<WorksOnParent>()) return creator && passive.Get<ChildSkill>().parent == creator;
  const SkillType trigger = GetOrDefault<TriggeredBy<SkillType>>(passive).value;
  return trigger == SkillType::None || has(GetOrDefault(creator, SkillType::None), trigger);
}

std::span<const Entity> ProjectileCollisionDamageIncreaseSystem::LoadOf(Entity shot) {
  const auto* clock = _world.TryGet<TimeComponent>();
  const float now = clock ? clock->time.Get() : 0;
  if (shot != _lastShot || now != _lastTime) {
    const auto containers = _containers[{shot}];
    _load.assign(containers.begin(), containers.end());
    _lastShot = shot;
    _lastTime = now;
  }
  return _load;
}

void ProjectileCollisionDamageIncreaseSystem::On(const ProjectileHitMessage& message) {
  const Entity shot = message.entity, owner = GetOrDefault<Source>(shot).value;
  const std::span<const Entity> load = LoadOf(shot);
  Amount flat{0, false}, percent{0, true};
  bool counts = false;
  ForEachOf(owner, [&](Entity passive) {
    if (!countsFor(passive, shot)) return;
    counts = true;
    const Amount amount = Amount::Of(passive);
    (amount.isPercentage ? percent : flat).value += amount.value;
  });
  if (!counts) return;
  using Hits = ProtectedMarkable<int32_t, ProjectileCollisionDamageIncreaseSystem>;  // before this one
  if (!shot.Has<Hits>()) return shot.Set(Hits{1});
  const int hits = shot.Get<Hits>().value;
  shot.Get<Hits>().value.Add(1);
  for (const Entity container : load)
    for (const Entity damage : _payloads[{container}]) {
      while (unmodify<&Damage::amount>(damage, shot)) {
      }
      for (const Amount amount : {flat, percent})
        if (amount.value != 0) modifyBy<&Damage::amount>(damage, amount * static_cast<float>(hits), shot);
    }
}

// --- Pickups

void PickupBoostSystem::On(const DropCollectingMessage& message) {
  const Entity drop = message.eDrop;
  const PickupType kind = GetOrDefault(drop, PickupType::Undefined);
  for (const Entity boost : Set->GetEntities()) {
    if (boost.Get<PickupType>() != kind) continue;
    const Amount amount = Amount::Of(boost);
    switch (kind) {
      case PickupType::Health:
        modifyBy<&Heal::value>(drop, amount, boost);
        break;
      case PickupType::Coins:
        modifyBy<&Coins::value>(drop, amount, boost);
        break;
      case PickupType::HighSpeed:
        modifyBy<&HighSpeed::time>(drop, amount, boost);
        break;
      case PickupType::Shield:
        modifyBy<&Components::Drops::Shield::time>(drop, amount, boost);
        break;
      case PickupType::Explosive:
        modifyBy<&Explosive::damage>(drop, amount, boost);
        break;
      default:
        break;
    }
  }
}

void OnDropCollectionDamageBonusSystem::On(const DropCollectedMessage& message) {
  ForEachOf(message.collector, [&](Entity skill) {
    const Amount amount = Amount::Of(skill);
    giveForAWhile<AttackDamageStatus>(_world, {.status = {amount.value, amount.isPercentage},
                                               .createdBy = skill,
                                               .source = message.collector,
                                               .target = message.collector,
                                               .time = skill.Get<Markable<float, Lifetime>>().value,
                                               .behaviour = StatusBehaviour::Spawn});
  });
}

// --- Deaths

void HealOnEnemyDeathBonusSystem::On(const DiedMessage& message) {
  const uint32_t side = GetOrDefault<TargetType>(message.entity).TeamValue();
  for (const Entity skill : copyOf(Set->GetEntities())) {
    const Entity owner = skill.Get<Owner>().value;
    const auto* health = owner.TryGet<Health>();
    const Amount amount = Amount::Of(skill);
    if (skill.Get<TargetType>().value != side || !owner.IsAlive() || (amount.isPercentage && !health)) continue;
    const float heal = amount.isPercentage ? health->max / 100 * amount.value : amount.value;
    PayloadDamageUpon(skill, owner, owner, heal, DamageType::Heal);
  }
}

KillEnemiesOnVictorySystem::KillEnemiesOnVictorySystem(World& world)
    : AEntitySetSystem(world),
      _ended(world.SubscribeWorldComponentChanged<WinState>([this](World&, const WinState&, const WinState& state) {
        if (Set->Count() == 0 || state.lost || !state.won) return;
        _world.GetEntities().With<UnitClass, Health, TargetType>().Without<Dying, Disposing, PlayerComponent>().ForEach(
            [](Entity unit) {
              if (unit.Get<TargetType>().TeamValue() == TargetType::ENEMY) unit.Get<Health>().current.Set(0);
            });
      })) {}

void ShieldOnDeathSystem::Update(float, Entity skill) {
  const Entity owner = skill.Get<Owner>().value;
  const float time = skill.Get<ShieldOnDeath>().time;  // 0: not at this level
  if (!owner.IsEnabled<Health>() || owner.Get<Health>().current > 0 || time <= 0) return;
  owner.Get<Health>().current.Set(1);
  owner.NotifyChanged<Health>();
  if (const auto* shake = skill.TryGet<CameraShake>())
    _world.Publish(CameraShakeMessage{shake->amplitude, shake->frequency, shake->time});
  _world.Publish(CreateMessage<Components::Fight::Statuses::Shield>{
      .source = owner, .target = owner, .time = time, .behaviour = StatusBehaviour::Sum});
  CreateSoundClipEntity(_world, {.groupName = "phoenix"});
  const Entity shield = _shields.TryResolveStatus(owner, owner, {});
  if (const auto* look = skill.TryGet<HasEffect>(); look && shield) {
    hideEffects(shield);
    showEffect(shield, {look->id});
  }
  Record(skill).Set<Cooling>();
}

KnockAroundDamageSystem::KnockAroundDamageSystem(World& world)
    : AEntitySetSystem(world),
      _skills(queryOf<Filters<With<KnockAroundDamage, Attack, DamageType, Markable<float, Lifetime>>, InPlay>>(world)
                  .SharedMultiMap<Owner>()),
      _blocks(world) {}

void KnockAroundDamageSystem::Update(float, Entity knock) {
  const Entity unit = knock.Get<Target>().value;
  const auto* side = unit.TryGet<TargetType>();
  if (!side) return;
  auto knockers = copyOf(knock.Get<KnockedBy>().knockers.Members());  // by their ids, which differ in a restored run
  _world.SortByAge(*knockers);
  for (const Entity knocker : knockers) {
    const auto* others = knocker.TryGet<TargetType>();
    if (!others || side->MatchTeam(*others)) continue;
    for (const Entity skill : copyOf(_skills[{knocker}])) {
      if (_blocks.Has(skill, unit)) continue;
      PayloadDamageUpon(skill, knocker, unit, skill.Get<Attack>().damage, skill.Get<DamageType>());
      _blocks.Set(skill, unit, skill.Get<Markable<float, Lifetime>>().value);
    }
  }
}

}  // namespace Systems
