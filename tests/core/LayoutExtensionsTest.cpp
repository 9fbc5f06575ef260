#include "core/LayoutExtensions.h"

#include <gtest/gtest.h>

#include "core/ScreenUtils.h"
#include "engine/Log.h"
#include "engine/loop/Loop.h"

namespace Core {
namespace {

using namespace Engine;
using LayoutExtensions::GridCell;

struct LayoutExtensionsTest : testing::Test {
  // As many children, the first of which are inactive and ignored by the layout.
  GridLayout& MakeGrid(GridConstraint constraint, int count, int items) {
    SceneObject& object = CreateObject("grid");
    CreateObject("inactive", &object).SetActive(false);
    CreateObject("ignored", &object).AddComponent<LayoutElement>().SetIgnored(true);
    for (int i = 0; i < items; ++i) CreateObject(std::to_string(i), &object);
    auto& grid = object.AddComponent<GridLayout>();
    grid.SetConstraint(constraint, count);
    return grid;
  }
  static std::string ItemAt(const GridLayout& grid, int row, int column) {
    const SceneObject* item = LayoutExtensions::TryGetItem(grid, {row, column});
    return item ? item->name : "none";
  }

  Loop loop{Loop::Pace::Driven};
};

TEST_F(LayoutExtensionsTest, GridsKnowTheirCells) {
  const GridLayout& grid = MakeGrid(GridConstraint::FixedColumns, 3, 7);
  EXPECT_EQ(LayoutExtensions::FindGrid(grid.GetObject()), &grid);
  const struct {
    int row, column;
    std::string_view item;
  } cases[] = {{0, 1, "3"}, {-1, 0, "2"}, {1, 2, "6"}, {2, 2, "none"}, {0, 3, "none"}};
  for (const auto& row : cases) EXPECT_EQ(ItemAt(grid, row.row, row.column), row.item);
  try {
    ItemAt(grid, -4, 0);
    FAIL();
  } catch (const ArgumentError& error) {
    EXPECT_STREQ(error.what(), "Invalid cell coordinates (-1; 0) when grid size is (3; 3)");
  }

  for (const GridConstraint constraint : {GridConstraint::FixedColumns, GridConstraint::FixedRows}) {
    const GridLayout& each = MakeGrid(constraint, 2, 8);
    for (const SceneObject* item : GetActiveChildren(each.GetObject())) {
      const auto cell = LayoutExtensions::TryCalculatePosition(each, *item);
      if (item->name == "ignored") {
        EXPECT_FALSE(cell);
      } else {
        EXPECT_EQ(ItemAt(each, cell->row, cell->column), item->name);
      }
    }
  }
  const GridLayout& flexible = MakeGrid(GridConstraint::Flexible, 2, 4);
  EXPECT_FALSE(LayoutExtensions::FindGrid(flexible.GetObject()));
  EXPECT_THROW(ItemAt(flexible, 0, 0), NotImplementedError);
}

TEST_F(LayoutExtensionsTest, AddsUpWidthsOfARow) {
  SceneObject& row = CreateObject("row");
  row.AddComponent<RowLayout>().SetSpacing(10);
  std::vector<LayoutElement*> elements;
  for (const float preferred : {50.f, 50.f, 20.f}) {
    elements.push_back(&CreateObject("element", &row).AddComponent<LayoutElement>());
    elements.back()->SetPreferredWidth(preferred);
    elements.back()->SetMinWidth(5);
  }
  elements[1]->SetIgnored(true);
  EXPECT_EQ(LayoutExtensions::CalculatePreferredWidth(row), 80);
  // The gap after an ignored first one stays.
  elements[1]->SetIgnored(false);
  elements[0]->SetIgnored(true);
  EXPECT_EQ(LayoutExtensions::CalculatePreferredWidth(row), 90);

  CreateObject("strange", &row);
  LogCapture log;
  EXPECT_EQ(LayoutExtensions::CalculatePreferredWidth(row), 100);
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_EQ(log.lines[0].text, "Not implemented logic for calculations on scene object[strange]");
}

TEST(ScreenUtilsTest, LeavesRoomForCameras) {
  using ScreenUtils::SafeAreaWithIndent;
  const glm::ivec4 tall(0, 0, 1080, 2400), wide(0, 0, 2400, 1080);
  EXPECT_EQ(SafeAreaWithIndent(tall, ScreenOrientation::Portrait), glm::ivec4(0, 0, 1080, 2350));
  EXPECT_EQ(SafeAreaWithIndent(wide, ScreenOrientation::LandscapeLeft), glm::ivec4(0, 0, 2350, 1080));
  EXPECT_EQ(SafeAreaWithIndent(wide, ScreenOrientation::LandscapeRight), glm::ivec4(50, 0, 2350, 1080));
  EXPECT_EQ(SafeAreaWithIndent(tall, ScreenOrientation::PortraitUpsideDown), tall);

  Screen::setWindowed({2000, 1000});
  const auto insets = ScreenUtils::RelativeSafeArea({100, 0, 1800, 900});
  EXPECT_NEAR(insets.low.x, 0.05f, 1e-6f);
  EXPECT_NEAR(insets.high.x, 0.05f, 1e-6f);
  EXPECT_NEAR(insets.high.y, 0.1f, 1e-6f);
}

}  // namespace
}  // namespace Core
