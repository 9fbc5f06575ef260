#include "passives/StatSystems.h"

#include "data/EntityExtensions.h"
#include "data/Movement.h"
#include "data/Shop.h"
#include "statuses/ShownHandlers.h"

namespace Systems {

// --- Always

StatBonusSystem::StatBonusSystem(World& world)
    : AStatBonusSystem(world),
      _summons(world.GetEntities().With<CreatedBy, RVOAgent>().Without<Dying, Constructing, Disposing>().AsSet()),
      _summoned(_summons->EntityAdded.Subscribe([this](Entity unit) { OnSummoned(unit); })) {}

static bool isForSummons(Entity passive) {
  return has(GetOrDefault<TriggeredBy<SkillType>>(passive).value, SkillType::Summon);
}

template <class Action>
void StatBonusSystem::ForEachUnit(Entity passive, const Action& action) const {
  const Entity owner = ownerOf(passive);
  if (!isForSummons(passive)) return action(owner);
  for (const Entity unit : copyOf(_summons->GetEntities()))
    if (ownerOf(unit.Get<CreatedBy>().value) == owner) action(unit);
}

void StatBonusSystem::Add(Entity passive) {
  ForEachUnit(passive, [&](Entity unit) { modifyStat(unit, passive, Amount::Of(passive)); });
}

void StatBonusSystem::Remove(Entity passive) {
  ForEachUnit(passive, [&](Entity unit) { unmodifyStat(unit, passive); });
}

void StatBonusSystem::OnSummoned(Entity unit) {
  ForEachOf(ownerOf(unit.Get<CreatedBy>().value), [&](Entity passive) {
    if (isForSummons(passive)) modifyStat(unit, passive, Amount::Of(passive));
  });
}

// --- With each matching skill

StatBonusTriggeredSystem::StatBonusTriggeredSystem(World& world)
    : AStatBonusSystem(world),
      _skills(world.GetEntities()
                  .With<Skill, SkillType>()
                  .Without<ChildSkill, Constructing, Disabled, Stashed, Disposing>()
                  .SharedSet()),
      _changes{_skills.EntityAdded.Subscribe([this](Entity skill) { Renew(skill); }),
               _skills.EntityRemoved.Subscribe([this](Entity skill) { Renew(skill); })} {}

void StatBonusTriggeredSystem::Add(Entity passive) {
  const SkillType trigger = passive.Get<TriggeredBy<SkillType>>().value;
  const auto count =
      std::ranges::count_if(_skills.GetEntities(), [&](Entity skill) { return has(skill.Get<SkillType>(), trigger); });
  if (count == 0) return;
  Amount amount = Amount::Of(passive) * static_cast<float>(count);
  const Stat stat = passive.Get<Stat>();
  if (!amount.isPercentage && (stat == Stat::Money || stat == Stat::Experience))
    amount.value = std::floor(amount.value);
  modifyStat(ownerOf(passive), passive, amount);
}

void StatBonusTriggeredSystem::Remove(Entity passive) { unmodifyStat(ownerOf(passive), passive); }

void StatBonusTriggeredSystem::Renew(Entity skill) {
  const SkillType tags = skill.Get<SkillType>();
  for (const Entity passive : copyOf(Set->GetEntities())) {
    if (!has(tags, passive.Get<TriggeredBy<SkillType>>().value)) continue;
    Remove(passive);
    Add(passive);
  }
}

// --- With each new skill

void TriggeredSkillLevelSystem::Init() {
  AStandingBonusSystem::Init();
  // Made after the set of the passive skills, and so told of a new card later: a new card with such a passive skill
  // already counts itself.
  _skills = _world.GetEntities().With<Skill, Owner>().Without<ChildSkill, Constructing, Hidden, Disposing>().AsSet();
  _newSkill = _skills->EntityAdded.Subscribe([this](Entity skill) { OnNewSkill(skill); });
}

static float baseOf(Stat stat, Entity unit) {
  switch (stat) {
    case Stat::Armor:
      return unit.Get<Armor>().value.GetBase();
    case Stat::Health:
      return unit.Get<Health>().max.GetBase();
    case Stat::DropChance:
      return unit.Get<PlayerComponent>().dropChanceMultiplier.GetBase();
    case Stat::Money:
      return static_cast<float>(unit.GetWorld()->Get<Components::Shopping::Shop>().pointsPerLevel.GetBase());
    default:
      return unit.Get<PlayerComponent>().experience.GetBase();
  }
}

static void grow(Stat stat, Entity unit, float gain) {
  const float grown = baseOf(stat, unit) + gain;
  switch (stat) {
    case Stat::Armor:
      return unit.Get<Armor>().value.Set(grown);
    case Stat::Health:
      return changeMaxHealth(unit, [&] { unit.Get<Health>().max.Set(grown); });
    case Stat::DropChance:
      return unit.Get<PlayerComponent>().dropChanceMultiplier.Set(grown);
    case Stat::Money:
      return unit.GetWorld()->Get<Components::Shopping::Shop>().pointsPerLevel.Set(
          static_cast<int>(std::nearbyint(grown)));
    default:
      unit.Get<ExperienceReceiver>().accumulated.Add(gain);
  }
}

void TriggeredSkillLevelSystem::OnNewSkill(Entity skill) {
  const Entity owner = ownerOf(skill);
  if (!owner.Has<PlayerComponent>()) return;
  std::array<float, 16> gains{};  // by stat; all count from what there was before
  ForEachOf(owner, [&](Entity passive) {
    const PerSkillLevel& growth = passive.Get<PerSkillLevel>();
    const Amount amount = Amount::Of(passive);
    const Stat stat = passive.Get<Stat>();
    const auto steps = static_cast<float>(std::max(skill.Get<Skill>().level - growth.fromLevel + 1, 0));
    gains[static_cast<size_t>(stat)] +=
        steps * growth.multiplier * amount.value * (amount.isPercentage ? baseOf(stat, owner) / 100 : 1);
  });
  for (const Stat stat : STATS)
    if (const float gain = gains[static_cast<size_t>(stat)]; gain != 0) grow(stat, owner, gain);
}

// --- With each level

OnLevelUpBonusSystem::OnLevelUpBonusSystem(World& world)
    : AStatBonusSystem(world), _levelUp(world.Subscribe<Messages::NewLevelMessage>([this](const auto& message) {
        std::vector<Entity> passives;
        ForEachOf(message.owner, [&](Entity passive) { passives.push_back(passive); });
        std::ranges::stable_sort(passives, {}, [](Entity passive) {
          return std::pair(std::ranges::find(STATS, passive.Get<Stat>()), Amount::Of(passive).isPercentage);
        });
        for (const Entity passive : passives) Apply(passive, message.owner);
      })) {}

void OnLevelUpBonusSystem::Apply(Entity passive, Entity owner) {
  const Amount amount = Amount::Of(passive);
  const auto gainFrom = [&](float base) { return amount.isPercentage ? base * amount.value / 100 : amount.value; };
  switch (passive.Get<Stat>()) {
    case Stat::Money: {
      NumInt& points = _world.Get<Components::Shopping::Shop>().points;
      points.Add(static_cast<int>(gainFrom(static_cast<float>(points))));
      return _world.NotifyChanged<Components::Shopping::Shop>();
    }
    case Stat::Health: {
      if (!owner.IsEnabled<Health>()) return;  // the dead don't heal
      auto& health = owner.Get<Health>();
      health.current.Set(std::min(health.current + gainFrom(health.max), health.max.Get()));
      return owner.NotifyChanged<Health>();
    }
    case Stat::MaxHealth:
      return changeMaxHealth(owner, [&] {
        Num& max = owner.Get<Health>().max;
        max.Add(gainFrom(max));
      });
    default:
      if (auto* player = owner.TryGet<PlayerComponent>())
        player->speed.Set(std::max(player->speed.GetBase() + gainFrom(player->speed), 0.f));
  }
}

// --- In need

LowHealthBonusSystem::LowHealthBonusSystem(World& world)
    : AStatBonusSystem(world),
      _hurt(world.GetEntities().With<MindsHealth>().WhenChanged<Health>().AsSet()),
      _skills(queryOf<Filters<With<Skill>, InPlay>>(world).SharedMultiMap<Owner>()),
      _changes{_hurt->EntityAdded.Subscribe([this](Entity unit) { OnHealth(unit); }),
               _skills.EntityAdded.Subscribe([this](Entity skill) { OnSkill(skill, true); }),
               _skills.EntityRemoved.Subscribe([this](Entity skill) { OnSkill(skill, false); })} {}

void LowHealthBonusSystem::Add(Entity passive) {
  const Entity unit = ownerOf(passive);
  if (unit.IsAlive() && !unit.Has<MindsHealth>()) unit.Set<MindsHealth>();
}

void LowHealthBonusSystem::Remove(Entity passive) {
  if (passive.Get<LowHpBoost>().isActivated) Switch(passive, ownerOf(passive), false);
}

void LowHealthBonusSystem::OnHealth(Entity unit) {
  _hurt->Complete();
  const Health& health = unit.Get<Health>();
  const float share = health.current / health.max;  // not a number for units without any
  ForEachOf(unit, [&](Entity passive) {
    const LowHpBoost& boost = passive.Get<LowHpBoost>();
    if (const bool isLow = share <= boost.threshold; isLow != boost.isActivated) Switch(passive, unit, isLow);
  });
}

void LowHealthBonusSystem::Switch(Entity passive, Entity unit, bool isOn) {
  passive.Get<LowHpBoost>().isActivated.Set(isOn);
  hideEffects(passive);
  if (const auto* look = passive.TryGet<HasEffect>(); look && isOn) showEffect(passive, {look->id});
  const Stat stat = passive.Get<Stat>();
  if (stat == Stat::Damage) {
    for (const Entity skill : copyOf(_skills[{unit}]))
      isOn ? modifyDamage(skill, Amount::Of(passive), passive) : unmodifyDamage(skill, passive);
  } else if (!isOn) {
    unmodifyStat(unit, passive);
  } else if (stat == Stat::IncomeDamage) {
    modifyStat(unit, passive, {-Amount::Of(passive).value, false});
  } else {
    modifyStat(unit, passive, Amount::Of(passive));
  }
}

// Skills that come while a bonus on damage is on have it, too.
void LowHealthBonusSystem::OnSkill(Entity skill, bool isInPlay) {
  ForEachOf(ownerOf(skill), [&](Entity passive) {
    if (passive.Get<Stat>() != Stat::Damage || !passive.Get<LowHpBoost>().isActivated) return;
    isInPlay ? modifyDamage(skill, Amount::Of(passive), passive) : unmodifyDamage(skill, passive);
  });
}

}  // namespace Systems
