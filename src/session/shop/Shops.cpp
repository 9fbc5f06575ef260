#include "session/shop/Shops.h"

namespace Data::Components::Shopping {

static bool hasBit(int bits, int index) { return static_cast<uint32_t>(bits) >> (index & 31) & 1; }

bool IShop::IsSkillPresent(int slot) { return !hasBit(State(), slot) && slot < static_cast<int>(Stock().size()); }

Shop& MainShop::Model() const { return _world.Get<Shop>(); }

bool MainShop::GetLockedState(int slot) const { return hasBit(Model().locks, slot); }

int MainShop::GetSellCost(int skillLevel) const {
  const std::vector<NumInt>& costs = Model().sellCosts;
  if (skillLevel < 1 || skillLevel > static_cast<int>(costs.size()))
    throw Engine::OutOfRangeError(fmt::format("There is no sell cost for skill level {}", skillLevel));
  return costs[static_cast<size_t>(skillLevel - 1)];
}

}  // namespace Data::Components::Shopping
