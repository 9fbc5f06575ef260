#include "app/Buyer.h"

#include "worlds/WorldManager.h"

namespace App {

using namespace Data::Messages;
using Data::ShopType;
using Managers::ShopManager;
using Managers::WorldManager;

namespace {

bool hasRoom(ShopManager& shop) {
  return static_cast<int>(shop.GetInventory().GetRow().size()) < shop.GetShop(ShopType::Shop).Slots();
}

// The best card on offer; below 0 when there is none to be had. What completes others goes before what is rare, and
// cards that nobody would use stay.
int findCard(ShopManager& shop, ShopType type) {
  int best = -1, bestValue = 0;
  for (int slot = 0; slot < static_cast<int>(shop.GetShop(type).Stock().size()); ++slot) {
    const ShopManager::Card card = shop.CanBeBought(slot, type);
    if (!card || (card.level == 1 && !hasRoom(shop) && !shop.HasSkills(card.skill->name(), 1, 1))) continue;
    const int value = 10 * card.level + card.skill->quality();
    if (value > bestValue) best = slot, bestValue = value;
  }
  return best;
}

// One thing that makes the player stronger, or a look at other cards.
bool improve(ShopManager& shop) {
  if (!hasRoom(shop) && shop.Upgrade()) return true;
  if (const int slot = findCard(shop, ShopType::Shop); slot >= 0) return shop.Buy(slot, ShopType::Shop).IsAlive();
  const auto& main = shop.GetShop(ShopType::Shop);
  return main.Points() >= shop.IsRollAvailable().cost + main.SkillCost() && shop.Reroll();
}

}  // namespace

Buyer::Buyer()
    : _game(WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) {
        _visits.clear();
        if (!game) return;
        auto& shop = *WorldManager::GetWorldManager(Global::Worlds::GAME)->GetService<ShopManager>();
        _visits.push_back(game->Subscribe<OpenShopMessage>([&](const auto&) { Visit(shop); }));
        _visits.push_back(game->Subscribe<OpenFreeSkillsMessage>([&](const auto&) { TakeAll(shop); }));
      })) {}

void Buyer::Visit(ShopManager& shop) {
  constexpr int PATIENCE = 50;  // where looking again costs nothing
  do {
    for (int i = 0; i < PATIENCE && improve(shop); ++i) {
    }
  } while (!shop.Close());
}

void Buyer::TakeAll(ShopManager& shop) {
  for (int slot; (slot = findCard(shop, ShopType::FreeSkills)) >= 0;) shop.Buy(slot, ShopType::FreeSkills);
  auto& box = shop.GetShop(ShopType::FreeSkills);
  for (int slot = 0; slot < static_cast<int>(box.Stock().size()); ++slot)
    if (box.IsSkillPresent(slot)) shop.SellShopSkill(1, ShopType::FreeSkills);
}

}  // namespace App
