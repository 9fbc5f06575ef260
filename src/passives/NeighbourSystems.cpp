#include "passives/NeighbourSystems.h"

#include "combat/skills/TriggeredSkills.h"
#include "data/EntityExtensions.h"
#include "session/shop/Inventory.h"

namespace Systems {

QualityBonusSystem::QualityBonusSystem(World& world)
    : ASkillBonusSystem(world, world.GetEntities()
                                   .With<Attack, ActiveSkill, Skill, SkillType, Quality, Owner>()
                                   .Without<Constructing, Disposing>()
                                   .SharedSet()),
      _children(world.GetEntities().Without<Disposing>().SharedMultiMap<ChildSkill>()) {}

static bool hasItsQuality(Entity passive, Entity skill) {
  return skill.Get<Quality>().value == passive.Get<QualityBonus>().quality.Get();
}

bool QualityBonusSystem::IsFor(Entity passive, Entity skill) const { return hasItsQuality(passive, skill); }

void QualityBonusSystem::Bend(Entity skill, Entity passive) {
  withChildren(skill, _children, [&](Entity part) { modifyDamage(part, Amount::Of(passive), passive); });
}

void QualityBonusSystem::Unbend(Entity skill, Entity passive) {
  withChildren(skill, _children, [&](Entity part) { unmodifyDamage(part, passive); });
}

bool SummonQualityBonusSystem::IsFor(Entity passive, Entity summoner) const {
  return !summoner.Has<ChildSkill>() && summoner.Has<Quality>() && hasItsQuality(passive, summoner);
}

PickupSkillsBonusSystem::PickupSkillsBonusSystem(World& world)
    : ASkillDamageSystem(
          world, queryOf<Filters<With<ChildSkill, Attack, Owner, Marker<OnDropCollectedSkillSystem>>, InPlay>>(world)
                     .SharedSet()) {}

bool PickupSkillsBonusSystem::IsFor(Entity passive, Entity skill) const {
  const PickupType trigger = GetOrDefault(skill.Get<ChildSkill>().parent, PickupType::Undefined);
  return passive.Get<PickupType>() == PickupType::Explosive &&
         (trigger == PickupType::Flower || trigger == PickupType::Phone);
}

// --- Neighbours

InventoryNeighboursBoosterSystem::InventoryNeighboursBoosterSystem(World& world)
    : AStandingBonusSystem(world),
      _cards(playerCards(world).With<SortingOrder>().AsSet()),
      _children(world.GetEntities().Without<Disposing>().SharedMultiMap<ChildSkill>()),
      _reordered(world.Subscribe<Messages::SkillsReorderMessage>([this](const auto&) { Renew(); })),
      _joined(_cards->EntityAdded.Subscribe([this](Entity) { Renew(); })) {}

void InventoryNeighboursBoosterSystem::Remove(Entity booster) {
  for (const Entity card : copyOf(_cards->GetEntities()))
    withChildren(card, _children, [&](Entity skill) {
      unmodifyDamage(skill, booster);
      unmodify<&Cooldown::value>(skill, booster);
    });
}

void InventoryNeighboursBoosterSystem::Renew() {
  for (const Entity booster : copyOf(Set->GetEntities())) {
    Remove(booster);
    const Amount amount = Amount::Of(booster);
    for (const Entity card : copyOf(_cards->GetEntities())) {
      const int distance = card.Get<SortingOrder>().value - booster.Get<SortingOrder>().value;
      if (std::abs(distance) != 1 || card.IsEnabled<Stashed>()) continue;
      withChildren(card, _children, [&](Entity skill) {
        if (booster.Has<Marker<Attack>>()) modifyDamage(skill, amount, booster);
        if (booster.Has<Marker<Cooldown>>()) modifyBy<&Cooldown::value>(skill, amount * -1, booster);
      });
    }
  }
}

}  // namespace Systems
