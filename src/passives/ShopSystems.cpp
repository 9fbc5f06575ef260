#include "passives/ShopSystems.h"

#include "data/Messages.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Model = Components::Shopping::Shop;
using Managers::WorldManager;

// --- Prices

SkillCostSystem::SkillCostSystem(World& world)
    : AStandingBonusSystem(world),
      _savings(world.GetEntities()
                   .With<Savings, Skill, Cost>()
                   .Without<Stashed, Hidden, Constructing, Disposing>()
                   .SharedSet()),
      _opened(world.Subscribe<Messages::ActivateMessage>([this](const auto&) {
        for (const Entity skill : copyOf(_savings.GetEntities())) {
          skill.Get<Cost>().value.Set(skill.Get<Savings>().value);
          skill.Disable<Savings>();
        }
      })) {}

void SkillCostSystem::Add(Entity skill) {
  const int level = skill.Get<Skill>().level;
  const auto& costs = _world.Get<Model>().sellCosts;
  skill.Get<Cost>().value.Set(level < 1 ? 0 : costs.at(static_cast<size_t>(level - 1)).Get());
}

// Whole numbers change by whole numbers; halves go to even.
static Amount wholeOf(Entity passive, float sign) {
  const Amount amount = Amount::Of(passive) * sign;
  return amount.isPercentage ? amount : Amount{std::nearbyint(amount.value), false};
}

void ShopUpgradeDiscountSystem::Describe(EntityQueryBuilder& query) {
  query.With<Discount>([](const Discount& discount) { return discount.type == DiscountType::ShopUpgrade; });
}

void ShopUpgradeDiscountSystem::Add(Entity passive) {
  modifyBy<&Model::upgradeCost>(_world, wholeOf(passive, -1), passive);
  _world.Publish(Messages::RefreshMessage{});
}

void ShopUpgradeDiscountSystem::Remove(Entity passive) {
  unmodify<&Model::upgradeCost>(_world, passive);
  _world.Publish(Messages::RefreshMessage{});
}

void SlotsBonusSystem::Add(Entity passive) {
  modifyBy<&Model::slots>(_world, wholeOf(passive, 1), passive);
  _world.Publish(Messages::UpgradeShopMessage{});
}

void SlotsBonusSystem::Remove(Entity passive) {
  unmodify<&Model::slots>(_world, passive);
  _world.Publish(Messages::UpgradeShopMessage{});
}

// --- Beginning and end

StartBonusSystem::StartBonusSystem(World& world)
    : AStatBonusSystem(world),
      _players(world.GetEntities().With<PlayerComponent>().Without<Constructing>().AsSet()),
      _started(_players->EntityAdded.Subscribe([this](Entity player) { OnStart(player); })) {}

void StartBonusSystem::OnStart(Entity player) {
  for (const bool isPercentage : {false, true})  // shares are of what the others have brought
    ForEachOf(player, [&](Entity passive) {
      if (Amount::Of(passive).isPercentage != isPercentage) return;
      Apply(passive, player);
      passive.Set<Disabled>();
      passive.Set<Disposing>();
    });
}

void StartBonusSystem::Apply(Entity passive, Entity player) {
  const Amount amount = Amount::Of(passive);
  const auto gainFrom = [&](float base) { return amount.isPercentage ? base * amount.value / 100 : amount.value; };
  if (passive.Get<Stat>() == Stat::Money) {
    NumInt& points = _world.Get<Model>().points;
    points.Set(points + static_cast<int>(std::floor(gainFrom(static_cast<float>(points)))));
    _world.NotifyChanged<Model>();
  } else {
    Num& waiting = player.Get<ExperienceReceiver>().accumulated;
    waiting.Add(gainFrom(player.Get<PlayerComponent>().experience + waiting));
  }
}

PerSessionBonusSystem::PerSessionBonusSystem(World& world)
    : AStatBonusSystem(world),
      _ends{world.Subscribe<Messages::VictoryMessage>([this](const auto&) { OnEnd(); }),
            world.Subscribe<Messages::LossMessage>([this](const auto&) { OnEnd(); })} {}

void PerSessionBonusSystem::OnEnd() {
  auto& statistics = _world.Get<GameStatistics>();
  const int earned = statistics.coins;  // shares are of this, however many there are
  for (const Entity passive : Set->GetEntities()) {
    const Entity owner = passive.Get<Owner>().value;
    const Amount amount = Amount::Of(passive);
    if (!owner.Has<PlayerComponent>()) continue;
    if (passive.Get<Stat>() == Stat::Experience) {
      modifyBy<&PlayerComponent::metaExperienceMult>(owner, amount, passive);
    } else {
      const float more = amount.isPercentage ? static_cast<float>(earned) * amount.value / 100 : amount.value;
      statistics.coins += static_cast<int>(std::floor(more));
    }
  }
  if (statistics.coins <= earned) return;
  auto& profile = WorldManager::Get<Profile>(Worlds::ROOT);
  profile.coins.Add(statistics.coins - earned);
  if (profile.Manager) profile.Manager->Save(false);
}

}  // namespace Systems
