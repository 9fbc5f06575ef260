#pragma once
// The state of the shop of a run. The shop manager changes it; passive skills modify some of its numbers.

#include "core/WeightedList.h"
#include "data/CoreComponents.h"

namespace Data {

ENUM(ShopType, Shop, FreeSkills)

namespace Components::Shopping {

// A component of the game world. Others go by the same name: write `Components::Shopping::Shop`.
struct Shop {
  SAVED(Map, 18)
  MODIFIABLE
  std::string name;  // of its table rows
  NumInt level;      // from 1 to maxLevel
  NumBool active;    // the window is open
  NumInt slots;
  NumInt pointsPerLevel;  // for each opening that had to wait
  NumInt points;          // what the player can spend
  NumInt rollCost, upgradeCost, lockCost, skillCost;
  std::vector<NumInt> sellCosts;                // by skill level - 1
  NumInt openingsRemaining;                     // while it was open already
  std::vector<RowId> stock;                     // by slot
  NumInt state;                                 // bit i: slot i is empty
  NumInt locks;                                 // bit i: slot i keeps its skill at a reroll
  std::vector<WeightedList<RowId>> skillLists;  // by quality - 1
  NumInt upgradeCostDiscount;
  NumInt maxLevel;
  WeightedList<int32_t> weightedQualities;
};

// A component of the game world: how many skills the free box offers.
struct FreeSkillsItemChances {
  PseudoRandom fiveRandom, threeRandom;
  float fiveItemChance = 0, threeItemChance = 0;  // percent

  int GetItemAmount() {
    if (fiveRandom.Get(fiveItemChance)) return 5;
    return threeRandom.Get(threeItemChance) ? 3 : 1;
  }
};

// clang-format off
struct Cost     { ECS(64, 4096) NumInt value; };             // what selling the skill brings
struct Discount { UnmanagedEnum<DiscountType> type; };       // what the meta skill makes cheaper
// clang-format on

}  // namespace Components::Shopping

namespace Components {
using ::Data::Components::Shopping::Cost;
using ::Data::Components::Shopping::Discount;
using ::Data::Components::Shopping::FreeSkillsItemChances;
}  // namespace Components

}  // namespace Data
