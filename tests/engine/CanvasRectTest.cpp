/*
 * Checks how a rectangle derives its size and place from its parent's. The anchors mark a point or
 * a span as fractions of the parent, the size delta is added to that span, and the anchored
 * position leads from the anchors' reference point to the pivot. The tests build small trees,
 * change one value and read the derived ones back at once, without a step of the loop. The same
 * sums are then followed through changes of parent, copies and a scaled canvas.
 */
#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rect.h"
#include "engine/device/Screen.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

struct CanvasRectTest : testing::Test {
  Rect& Add(std::string_view name, SceneObject* parent) { return CreateObject(name, parent).AddComponent<Rect>(); }

  Loop loop{Loop::Pace::Driven};
};

using glm::vec2;

// The parent is 200 x 100 with its pivot at (0.25, 0.5), that is 50 from its left and 50 from its lower side.
TEST_F(CanvasRectTest, FollowsItsParentByAnchors) {
  // The second row, traced: around its pivot the parent reaches from (-50, -50) to (150, 50), so
  // its upper right corner plus (-4, -6) gives the local (146, 44). The lower offset is position -
  // delta * pivot = (-4 - 20, -6 - 10), the upper one position + delta * (1 - pivot) = (-4, -6).
  struct {
    vec2 anchorMin, anchorMax, pivot, position, delta;
    vec2 size, local, lowerOffset, upperOffset;
  } const cases[] = {
      // In the middle, of its own size.
      {vec2(0.5f), vec2(0.5f), vec2(0.5f), {0, 0}, {20, 10}, {20, 10}, {50, 0}, {-10, -5}, {10, 5}},
      // At the upper right corner, by its own upper right corner.
      {vec2(1), vec2(1), vec2(1), {-4, -6}, {20, 10}, {20, 10}, {146, 44}, {-24, -16}, {-4, -6}},
      // Fills the parent but for 5 on each side.
      {vec2(0), vec2(1), vec2(0.5f), {0, 0}, {-10, -10}, {190, 90}, {50, 0}, {5, 5}, {-5, -5}},
      // The right half, 10 high at the lower side; the pivot is at three quarters of the width.
      {{0.5f, 0}, {1, 0}, {0.5f, 0}, {0, 3}, {0, 10}, {100, 10}, {100, -47}, {0, 3}, {0, 13}},
      // A pivot outside of the rectangle.
      {vec2(0), vec2(0), {-0.5f, 2}, {10, 10}, {20, 10}, {20, 10}, {-40, -40}, {20, -10}, {40, 0}},
  };
  Rect& parent = Add("parent", nullptr);
  parent.SetPivot({0.25f, 0.5f});
  parent.SetSizeDelta({200, 100});
  for (const auto& row : cases) {
    Rect& rect = Add("child", &parent.GetObject());
    rect.SetAnchorMin(row.anchorMin);
    rect.SetAnchorMax(row.anchorMax);
    rect.SetPivot(row.pivot);
    rect.SetAnchoredPosition(row.position);
    rect.SetSizeDelta(row.delta);
    SCOPED_TRACE(&row - cases);
    EXPECT_EQ(rect.GetSize(), row.size);
    EXPECT_EQ(vec2(rect.GetTransform().GetLocalPosition()), row.local);
    EXPECT_EQ(rect.GetLowerOffset(), row.lowerOffset);
    EXPECT_EQ(rect.GetUpperOffset(), row.upperOffset);
    // Twice as wide, the child holds on to its anchors.
    parent.SetSize({400, 100});
    // The width grows by 200 times the span of the anchors: the right half goes from 100 to 200,
    // and a child whose anchors meet in one point gains nothing.
    EXPECT_EQ(rect.GetSize().x, row.size.x + 200 * (row.anchorMax.x - row.anchorMin.x));
    EXPECT_EQ(rect.GetAnchoredPosition(), row.position);
    // The next row's numbers count on a parent of 200 x 100, so the change has to be undone.
    parent.SetSize({200, 100});
    EXPECT_EQ(vec2(rect.GetTransform().GetLocalPosition()), row.local);
  }
}

TEST_F(CanvasRectTest, SettingOneOffsetKeepsTheOther) {
  Rect& parent = Add("parent", nullptr);
  parent.SetSizeDelta({100, 100});
  Rect& rect = Add("child", &parent.GetObject());
  rect.SetAnchorMin({0, 0});
  rect.SetAnchorMax({1, 1});
  rect.SetPivot({0.2f, 1});
  rect.SetLowerOffset({10, 20});
  // With the pivot off the middle, the size delta and the anchored position both have to change
  // here, or the lower corner would move. The child now reaches from (10, 20) to (70, 60).
  rect.SetUpperOffset({-30, -40});
  EXPECT_EQ(rect.GetLowerOffset(), vec2(10, 20));
  EXPECT_EQ(rect.GetSize(), vec2(60, 40));
  rect.SetSize({80, 40});
  // The delta is what the size has beyond the anchors' span: 80 - 100 and 40 - 100.
  EXPECT_EQ(rect.GetSizeDelta(), vec2(-20, -60));
}

TEST_F(CanvasRectTest, TakesMovesOfItsObject) {
  Rect& first = Add("first", nullptr);
  Rect& second = Add("second", nullptr);
  first.SetSizeDelta({100, 100});
  second.SetSizeDelta({300, 100});
  Rect& rect = Add("child", &first.GetObject());
  rect.SetAnchorMin({0, 0});
  rect.SetAnchorMax({0, 0});
  rect.SetAnchoredPosition({10, 10});
  rect.GetTransform().SetLocalPosition({0, 0, 5});
  // The anchors lie at the parent's lower left corner, (-50, -50) from its pivot, so a local (0,
  // 0) is 50 away on both axes. The depth of 5 has no part in this.
  EXPECT_EQ(rect.GetAnchoredPosition(), vec2(50, 50));
  first.SetSizeDelta({200, 100});
  EXPECT_EQ(rect.GetTransform().GetLocalPosition(), glm::vec3(-50, 0, 5));

  // It keeps its place in the world, or else its place within the parent.
  rect.GetObject().SetParent(&second.GetObject());
  EXPECT_EQ(rect.GetTransform().GetPosition(), glm::vec3(-50, 0, 5));
  // The wider parent has its corner at (-150, -50), and from there to the kept (-50, 0) it is
  // (100, 50).
  EXPECT_EQ(rect.GetAnchoredPosition(), vec2(100, 50));
  rect.GetObject().SetParent(&first.GetObject(), false);
  EXPECT_EQ(rect.GetAnchoredPosition(), vec2(100, 50));
  EXPECT_EQ(rect.GetTransform().GetPosition(), glm::vec3(0, 0, 5));
}

TEST_F(CanvasRectTest, HoldsInCopiesAndBeforeTheyWake) {
  Rect& parent = Add("parent", nullptr);
  parent.SetSizeDelta({100, 100});
  Rect& rect = Add("child", &parent.GetObject());
  rect.SetAnchorMin({0, 0});
  rect.SetAnchorMax({1, 1});
  rect.SetSizeDelta({-10, -10});
  // The original is inactive when it is copied, so the sizes below must not depend on its having
  // been active.
  rect.GetObject().SetActive(false);
  Rect& wide = Add("wide", nullptr);
  wide.SetSizeDelta({300, 50});
  const Rect& copy = Instantiate(rect, &wide.GetObject());
  EXPECT_EQ(copy.GetSize(), vec2(290, 40));
  wide.SetSizeDelta({400, 50});
  EXPECT_EQ(copy.GetSize(), vec2(390, 40));
  const Rect& placed = Instantiate(rect, glm::vec3(7, 8, 0), glm::quat(1, 0, 0, 0), &wide.GetObject());
  EXPECT_EQ(placed.GetTransform().GetPosition(), glm::vec3(7, 8, 0));
  // The anchors span the whole parent and the pivots are in the middle, so the reference point is
  // the parent's centre and the anchored position equals the place in the world.
  EXPECT_EQ(placed.GetAnchoredPosition(), vec2(7, 8));
}

TEST_F(CanvasRectTest, CanvasCoversTheScreenInItsUnits) {
  const glm::vec2 screen(Screen::size());
  auto& canvas = CreateObject("canvas").AddComponent<Canvas>();
  canvas.SetScaleFactor(2);
  // A factor of zero would leave the units without a size. It is ignored, and the 2 stays in
  // force, as the halved size below shows.
  canvas.SetScaleFactor(0);
  const Rect& root = *Rect::Of(&canvas.GetObject());
  EXPECT_EQ(root.GetSize(), screen / 2.f);
  Rect& corner = Add("corner", &canvas.GetObject());
  corner.SetAnchorMin({1, 1});
  corner.SetAnchorMax({1, 1});
  corner.SetPivot({1, 1});
  corner.SetSizeDelta({10, 5});
  // The corners come in pixels, from the lower left one clockwise: 10 x 5 units at a factor of 2
  // cover 20 x 10 pixels.
  const auto corners = corner.GetCorners();
  EXPECT_EQ(vec2(corners[0]), screen - vec2(20, 10));
  EXPECT_EQ(vec2(corners[1]), screen - vec2(20, 0));
  EXPECT_EQ(vec2(corners[2]), screen);
  EXPECT_EQ(vec2(corners[3]), screen - vec2(0, 10));
}

}  // namespace
}  // namespace Engine
