#pragma once
// The two shops of a run with one face: the one that takes points, and the box that offers skills for free.

#include "data/Shop.h"

namespace Data::Components::Shopping {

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

}  // namespace Data::Components::Shopping
