#pragma once
// How simulated players shop: by a simple plan, and without looking at the screen.

#include "session/shop/ShopManager.h"

namespace App {

// Spends the points of an open shop, takes what an open box offers, and closes both.
void goShopping(Managers::ShopManager& shop);

}  // namespace App
