/*
 * Draws canvases into a tiny window and compares the picture with rows of letters, one letter for
 * a pixel. The fixture sets up window, display and one canvas, and the tests add images to it,
 * change something and call Look, which steps the loop once before it takes the picture. Rows run
 * from the top down, so the last one is the screen's lowest. Order, masks, groups, fill kinds,
 * outlines and camera pictures are checked this way, while the last test measures a text's layout
 * without drawing it.
 */
#include "engine/canvas/Canvas.h"

#include <gtest/gtest.h>

#include "TestPicture.h"
#include "engine/Log.h"
#include "engine/canvas/CameraPicture.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Interface.h"
#include "engine/canvas/Text.h"
#include "engine/draw/Display.h"

namespace Engine {
namespace {

// A screen of 8 x 4 pixels.
struct CanvasTest : testing::Test {
  // Members are built before this body runs, so window and display are pointers filled here, after
  // the variable is set. SDL reads it when it chooses its video driver, and the offscreen one
  // needs no desktop.
  CanvasTest() {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    window = std::make_unique<Window>(loop, "Test", glm::ivec2(8, 4));
    display = std::make_unique<Display>(loop, *window);
    canvas = &CreateObject("canvas");
    canvas->AddComponent<Canvas>();
  }

  // With the pivot at (0, 0) the corner is the image's lower left one. SetPosition places it in
  // the world, so an image below another is also given in pixels of the screen and not relative to
  // its parent.
  Image& Add(SceneObject& parent, const glm::vec4& colour, glm::vec2 corner, glm::vec2 size) {
    SceneObject& object = CreateObject("image", &parent);
    Rect& rect = Rect::Ensure(object);
    rect.SetPivot({0, 0});
    rect.SetSizeDelta(size);
    object.transform.SetPosition({corner, 0});
    auto& image = object.AddComponent<Image>();
    image.colour = colour;
    return image;
  }
  Rows Look() {
    loop.Step();
    return rowsOf(*display->TakePicture());
  }

  Loop loop{Loop::Pace::Driven};
  std::unique_ptr<Window> window;
  std::unique_ptr<Display> display;
  Interface interface { loop };
  SceneObject* canvas;
};

constexpr glm::vec4 asRed(1, 0, 0, 1), asGreen(0, 1, 0, 1), asBlue(0, 0, 1, 1);

TEST_F(CanvasTest, DrawsInOrderOfObjectsAndCanvases) {
  Image& first = Add(*canvas, asRed, {0, 0}, {4, 3});
  Add(first.GetObject(), asBlue, {1, 0}, {1, 4});
  Add(*canvas, asGreen, {3, 1}, {2, 2});
  // Later siblings cover earlier ones: green starts at column 3 and hides the red there. Blue is a
  // child of the red image, so it is drawn over it and moves along when that becomes the last
  // sibling.
  EXPECT_EQ(Look(), (Rows{" B      ", "RBRGG   ", "RBRGG   ", "RBRR    "}));
  first.GetObject().SetAsLastSibling();
  EXPECT_EQ(Look(), (Rows{" B      ", "RBRRG   ", "RBRRG   ", "RBRR    "}));

  SceneObject& other = CreateObject("other");
  auto& above = other.AddComponent<Canvas>();
  Add(other, asGreen, {0, 0}, {8, 1});
  EXPECT_EQ(Look().back(), "GGGGGGGG");
  above.SetOrder(-1);
  EXPECT_EQ(Look().back(), "RBRRGGGG");
  above.SetEnabled(false);
  EXPECT_EQ(Look().back(), "RBRR    ");
  // Inside of another canvas it belongs to that.
  above.SetEnabled(true);
  // The order of -1 no longer counts once the canvas is nested. As the last child it is drawn on
  // top, where it was at the bottom before.
  other.SetParent(canvas);
  EXPECT_EQ(Look().back(), "GGGGGGGG");
  above.SetEnabled(false);
  EXPECT_EQ(Look().back(), "RBRR    ");
  // Put away far to the side, it is as good as gone.
  first.GetRect().SetAnchoredPosition3D({-100000, 0, -100000});
  EXPECT_EQ(Look().back(), "        ");
}

TEST_F(CanvasTest, MasksAndGroupsHoldForAllBelow) {
  Image& frame = Add(*canvas, asRed, {0, 0}, {6, 4});
  auto& mask = frame.GetObject().AddComponent<RectMask>();
  // The padding goes left, bottom, right, top: of the 6 x 4 frame, columns 1 to 3 and all rows but
  // the lowest remain for what is below it. The frame itself is not cut. The inner mask is 3 high
  // and so takes the top pixel from the blue image, which is 4 high.
  mask.padding = {1, 1, 2, 0};
  Image& inner = Add(frame.GetObject(), asGreen, {0, 0}, {8, 3});
  inner.GetObject().AddComponent<RectMask>();
  Add(inner.GetObject(), asBlue, {2, 0}, {1, 4});
  EXPECT_EQ(Look(), (Rows{"RRRRRR  ", "RGBGRR  ", "RGBGRR  ", "RRRRRR  "}));

  auto& group = inner.GetObject().AddComponent<CanvasGroup>();
  group.alpha = 0;
  EXPECT_EQ(Look()[1], "RRRRRR  ");
  // Half transparent, green and blue mix with the red behind them, and a mixed pixel is written as
  // a question mark.
  group.alpha = 0.5f;
  EXPECT_EQ(Look()[1], "R???RR  ");
}

TEST_F(CanvasTest, ImagesFillTheirRectanglesByKind) {
  Sprite sprite;
  sprite.texture = std::make_shared<Texture>(3, 3, std::vector{red, red, red, blue, green, blue, red, red, red});
  sprite.size = {3, 3};
  sprite.pivot = {0, 3};
  sprite.border = {1, 1, 1, 1};
  Image& image = Add(*canvas, glm::vec4(1), {1, 0}, {6, 4});
  image.SetSprite(&sprite);
  // Sliced keeps the borders of one pixel as they are and stretches the middle from 1 x 1 to 4 x
  // 2.
  image.kind = ImageKind::Sliced;
  EXPECT_EQ(Look(), (Rows{" RRRRRR ", " BGGGGB ", " BGGGGB ", " RRRRRR "}));
  image.kind = ImageKind::Filled;
  image.fillAmount = 0.5f;
  const struct {
    FillFrom side;
    Rows rows;
  } cases[] = {
      {FillFrom::Left, {"        ", " RRR    ", " BBG    ", " RRR    "}},
      {FillFrom::Right, {"        ", "    RRR ", "    GBB ", "    RRR "}},
      {FillFrom::Bottom, {"        ", "        ", " BBGGBB ", " RRRRRR "}},
  };
  image.GetRect().SetSize({6, 3});
  for (const auto& row : cases) {
    image.fillFrom = row.side;
    // Filled stretches the whole sprite first and cuts it afterwards. Six pixels wide, the middle
    // row is BBGGBB, and its left half is BBG. From the bottom, 2/3 of three rows leaves two.
    image.fillAmount = row.side == FillFrom::Bottom ? 2 / 3.f : 0.5f;
    EXPECT_EQ(Look(), row.rows);
  }
  image.SetNativeSize();
  EXPECT_EQ(image.GetRect().GetSize(), glm::vec2(3, 3));
}

TEST_F(CanvasTest, WhatCannotBeDrawnLeavesTheRestAlone) {
  LogCapture log;
  Sprite endless;
  endless.texture = std::make_shared<Texture>(100'000, 1);
  endless.size = {100'000, 1};
  Add(*canvas, glm::vec4(1), {0, 0}, {1, 1}).SetSprite(&endless);
  Add(*canvas, asRed, {1, 0}, {1, 1});
  EXPECT_EQ(Look().back(), " R      ");
  EXPECT_EQ(Look().back(), " R      ");
  // Two pictures were taken, yet the failure is logged once and not again with the second frame.
  EXPECT_EQ(log.lines.size(), 1u);
}

TEST_F(CanvasTest, OutlinesTextsThatHaveNoRoom) {
  auto& text = CreateObject("text", canvas).AddComponent<Text>();
  text.SetFont(Assets::load<Font>("Fonts/Plain").get());
  text.SetText(".");
  text.SetAlignment(TextAnchor::LowerLeft);
  text.colour = asRed;
  text.GetTransform().SetPosition({3, 0, 0});
  EXPECT_EQ(Look(), (Rows{"        ", "   R    ", "        ", "        "}));
  text.SetOutline(asBlue);
  // The outline adds one pixel in all eight directions around the dot, which itself stays red on
  // top.
  EXPECT_EQ(Look(), (Rows{"  BBB   ", "  BRB   ", "  BBB   ", "        "}));
}

TEST_F(CanvasTest, ShowsWhatACameraSees) {
  auto& camera = CreateObject("camera").AddComponent<Camera>();
  camera.textureSize = {2, 2};
  camera.background = asGreen;
  auto& picture = Add(*canvas, asRed, {1, 1}, {4, 2}).GetObject().AddComponent<CameraPicture>();
  EXPECT_EQ(Look()[1], " RRRR   ");
  picture.SetCamera(&camera);
  // The camera's green arrives unchanged. Multiplied by the image's red it would be black.
  EXPECT_EQ(Look()[1], " GGGG   ");
}

TEST_F(CanvasTest, TextsAreAsHighAsTheirWidthMakesThem) {
  const auto font = Assets::load<Font>("Fonts/Plain");
  SceneObject& column = CreateObject("column", canvas);
  Rect::Ensure(column).SetSize({400, 100});
  auto& text = CreateObject("text", &column).AddComponent<Text>();
  text.SetFont(font.get());
  text.SetText("one two");
  // Axis 0 is the width and axis 1 the height. The height depends on the width the rectangle has
  // at that moment, so the size is set before each height is asked for. One unit less than the
  // preferred width breaks the text at its space and doubles the height.
  const float width = text.GetExtent(0).preferred;
  text.GetRect().SetSize({width, 10});
  const float line = text.GetExtent(1).preferred;
  text.GetRect().SetSize({width - 1, 10});
  EXPECT_EQ(text.GetExtent(1).preferred, 2 * line);
  EXPECT_EQ(text.GetLayout().GetLineCount(), 2);
  text.SetText("<color=#ff0000>one</color>");
  // The tags are not laid out, so the three letters of the word are left.
  EXPECT_EQ(text.GetLayout().GetCharacters().size(), 3u);
}

}  // namespace
}  // namespace Engine
