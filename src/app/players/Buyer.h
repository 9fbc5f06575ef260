#pragma once
// How simulated players spend what they earn: in the shop of a run by their taste, between runs by a simple plan. They
// don't look at the screens for it.

#include "data/Persistence.h"
#include "session/shop/ShopManager.h"

namespace App {

enum class Taste { Plan, Chance, Summons };

// Spends the points of an open shop, takes what an open box offers, and closes both.
void goShopping(Systems::ShopManager& shop, Taste taste);

// The cheapest upgrades first.
void spendCoins(Data::Components::Profile& profile);
// A few cards of each quality, drawn from all that are unlocked.
void renewDeck(Data::Components::Profile& profile);

}  // namespace App
