#pragma once
// Spends the points of the shop by a simple plan, and takes what the box offers: for simulated players, and for
// everybody until the shop has its screen.

#include "session/shop/ShopManager.h"

namespace App {

class Buyer {
 public:
  Buyer();  // from now on in every run

 private:
  void Visit(Managers::ShopManager& shop);
  void TakeAll(Managers::ShopManager& shop);

  std::vector<Norvec::Subscription> _visits;
  Norvec::Subscription _game;
};

}  // namespace App
