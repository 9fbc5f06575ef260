#pragma once
// The state of the shop of a run, and of the box that offers skills for free. The shop manager changes it; passive
// skills modify some of its numbers.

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

// The shop or the free box, as the shop manager trades with either.
class IShop {
 public:
  virtual ~IShop() = default;

  virtual int SkillCost() const = 0;
  virtual int Points() const = 0;
  virtual int Slots() const = 0;
  virtual int State() const = 0;  // bit i: slot i is empty
  virtual void SetState(int state) = 0;
  virtual WeightedList<int32_t>& WeightedQualities() = 0;
  virtual std::vector<WeightedList<RowId>>& SkillLists() = 0;
  virtual std::vector<RowId>& Stock() = 0;
  virtual bool GetLockedState(int slot) const = 0;
  virtual int GetSellCost(int skillLevel) const = 0;

  bool IsSkillPresent(int slot);
};

// The `Shop` of a world.
class MainShop final : public IShop {
 public:
  explicit MainShop(Norvec::World& world) : _world(world) {}

  int SkillCost() const override { return Model().skillCost; }
  int Points() const override { return Model().points; }
  int Slots() const override { return Model().slots; }
  int State() const override { return Model().state; }
  void SetState(int state) override { Model().state = NumInt(state); }
  WeightedList<int32_t>& WeightedQualities() override { return Model().weightedQualities; }
  std::vector<WeightedList<RowId>>& SkillLists() override { return Model().skillLists; }
  std::vector<RowId>& Stock() override { return Model().stock; }
  bool GetLockedState(int slot) const override;
  int GetSellCost(int skillLevel) const override;

 private:
  Shop& Model() const;

  Norvec::World& _world;
};

// The box: everything is free, and sells for what a skill costs in the shop.
class FreeSkillsShop final : public IShop {
 public:
  explicit FreeSkillsShop(IShop& mainShop) : _shop(mainShop) {}

  int SkillCost() const override { return 0; }
  int Points() const override { return _shop.Points(); }
  int Slots() const override { return _shop.Slots(); }
  int State() const override { return _state; }
  void SetState(int state) override { _state = state; }
  WeightedList<int32_t>& WeightedQualities() override { return _weightedQualities; }
  std::vector<WeightedList<RowId>>& SkillLists() override { return _skillLists; }
  std::vector<RowId>& Stock() override { return _stock; }
  bool GetLockedState(int) const override { return false; }
  int GetSellCost(int) const override { return _shop.SkillCost(); }

 private:
  IShop& _shop;
  std::vector<RowId> _stock;
  int _state = 0;
  WeightedList<int32_t> _weightedQualities;
  std::vector<WeightedList<RowId>> _skillLists;
};

}  // namespace Components::Shopping

namespace Components {
using ::Data::Components::Shopping::Cost;
using ::Data::Components::Shopping::Discount;
using ::Data::Components::Shopping::FreeSkillsItemChances;
}  // namespace Components

}  // namespace Data
