#include "app/Buyer.h"

namespace App {

using Data::ShopType;
using Managers::ShopManager;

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

void visit(ShopManager& shop) {
  constexpr int PATIENCE = 50;  // where looking again costs nothing
  do {
    for (int i = 0; i < PATIENCE && improve(shop); ++i) {
    }
  } while (!shop.Close());
}

void takeAll(ShopManager& shop) {
  for (int slot; (slot = findCard(shop, ShopType::FreeSkills)) >= 0;) shop.Buy(slot, ShopType::FreeSkills);
  shop.CloseBox();
}

}  // namespace

void goShopping(ShopManager& shop) {
  while (shop.IsOpen(ShopType::FreeSkills)) takeAll(shop);
  if (shop.IsOpen(ShopType::Shop)) visit(shop);
}

}  // namespace App
