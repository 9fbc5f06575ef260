#include "session/shop/Shops.h"

#include <gtest/gtest.h>

namespace Data::Components::Shopping {
namespace {

TEST(Shop, ShowsTheSameFaceAsTheFreeBox) {
  Norvec::World world;
  world.Set(Shop{.points = 7, .skillCost = 3, .sellCosts = {1, 2}, .stock = std::vector<RowId>(3), .locks = 4});
  MainShop main(world);
  FreeSkillsShop box(main);
  main.SetState(0b101);
  std::string present;
  for (int slot = 0; slot < 4; ++slot) present += main.IsSkillPresent(slot) ? 'x' : '-';
  EXPECT_EQ(present, "-x--");
  EXPECT_TRUE(main.GetLockedState(2) && !main.GetLockedState(1) && !box.GetLockedState(2));
  EXPECT_EQ(main.GetSellCost(2), 2);
  EXPECT_THROW(main.GetSellCost(3), Engine::OutOfRangeError);
  EXPECT_EQ(box.GetSellCost(3), 3);
  EXPECT_EQ(box.Points(), 7);
  EXPECT_FALSE(box.IsSkillPresent(0));
  static_assert(statOf<&Shop::level> == 1 && statOf<&Shop::slots> == 3 && statOf<&Shop::upgradeCost> == 7 &&
                statOf<&Shop::maxLevel> == 17);
}

}  // namespace
}  // namespace Data::Components::Shopping
