#include "engine/canvas/Layout.h"

#include <fstream>

#include <gtest/gtest.h>

#include "engine/Log.h"
#include "engine/canvas/Text.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Content.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace Engine {
namespace {

int arranged = 0;
bool fails = false;

// A column that counts its work, and can fail at it once.
class CountingColumn : public LinearLayout {
 public:
  bool IsRow() const override { return false; }
  void Arrange(int axis) override {
    if (std::exchange(fails, false)) throw Error("a mistake");
    ++arranged;
    LinearLayout::Arrange(axis);
  }
  EDITOR(CountingColumn, LinearLayout)
};

struct CanvasLayoutTest : testing::Test {
  CanvasLayoutTest() : folder(std::filesystem::temp_directory_path() / "quib-layout-test") {
    std::filesystem::create_directories(folder);
    Content::setRoot(folder);
  }
  ~CanvasLayoutTest() override {
    Assets::forget();
    Content::setRoot("content");
    std::filesystem::remove_all(folder);
  }

  SceneObject& Make(std::string_view json) {
    const std::string name = fmt::format("made{}", ++made);
    std::ofstream(folder / (name + ".json")) << json;
    SceneObject& object = Instantiate(Assets::load<Template>(name)->GetOriginal());
    Layout::settle();
    return object;
  }
  // Where the children are, counted from the parent's upper left corner: "x,y width x height".
  static std::string PlacesIn(const SceneObject& object) {
    std::string all;
    const glm::vec3 corner = Rect::Of(&object)->GetCorners()[1];
    for (const SceneObject* child : object.GetChildren()) {
      if (!child->IsActive()) continue;
      const Rect& rect = *Rect::Of(child);
      const glm::vec3 place = rect.GetCorners()[1] - corner;
      all += fmt::format("{}{:g},{:g} {:g}x{:g}", all.empty() ? "" : " | ", place.x, -place.y + 0.f, rect.GetSize().x,
                         rect.GetSize().y);
    }
    return all;
  }

  Loop loop{Loop::Pace::Driven};
  const std::filesystem::path folder;
  int made = 0;
};

// Three children of 10 x 10, 20 x 10 and 30 x 20 that need 12, 20 and 40 in width, and a fourth that is ignored.
constexpr std::string_view children = R"("children": [
  { "name": "a", "Rect": { "size": [10, 10] }, "LayoutElement": { "minWidth": 10, "preferredWidth": 12, "preferredHeight": 8 } },
  { "name": "off", "active": false, "Rect": { "size": [50, 50] } },
  { "name": "b", "Rect": { "size": [20, 10], "pivot": [0, 1] }, "LayoutElement": { "preferredWidth": 20, "preferredHeight": 8 } },
  { "name": "c", "Rect": { "size": [30, 20], "pivot": [1, 0] }, "LayoutElement": { "minWidth": 20, "preferredWidth": 40, "preferredHeight": 16 } },
  { "name": "free", "Rect": { "at": "UpperLeft", "size": [1, 1] }, "LayoutElement": { "ignoreLayout": true } } ])";

TEST_F(CanvasLayoutTest, ArrangesRowsColumnsAndGrids) {
  const struct {
    std::string_view group, places;
  } cases[] = {
      {R"("RowLayout": { "padding": [1, 2, 3, 4], "spacing": 5 })", "1,4 10x10 | 16,4 20x10 | 41,4 30x20 | 0,0 1x1"},
      {R"("RowLayout": { "alignment": "LowerRight", "widths": "Preferred", "heights": "Filled" })",
       "28,0 12x50 | 40,0 20x50 | 60,0 40x50 | 0,0 1x1"},
      {R"("RowLayout": { "spacing": 2, "widths": "Filled", "heights": "Preferred", "alignment": "MiddleCenter" })",
       "0,21 20x8 | 22,21 28x8 | 52,17 48x16 | 0,0 1x1"},
      // 30 too little: of the 42 that can be spared, b gives nothing below its own 0 but shares like the others.
      {R"("RowLayout": { "padding": [30, 0, 19, 0], "widths": "Preferred" })",
       "30,0 11x10 | 41,0 10x10 | 51,0 30x20 | 0,0 1x1"},
      {R"("RowLayout": { "spacing": 5, "overlaps": true, "padding": [51, 0, 0, 0] })",
       "51,0 10x10 | 55,0 20x10 | 69,0 30x20 | 0,0 1x1"},
      {R"("ColumnLayout": { "spacing": 1, "heights": "Preferred", "alignment": "LowerCenter" })",
       "45,16 10x8 | 40,25 20x8 | 35,34 30x16 | 0,0 1x1"},
      {R"("GridLayout": { "cellSize": [40, 15], "spacing": [2, 3], "padding": [1, 0, 0, 1] })",
       "1,1 40x15 | 43,1 40x15 | 1,19 40x15 | 0,0 1x1"},
      {R"("GridLayout": { "cellSize": [20, 20], "constraint": "FixedColumns", "constraintCount": 2, "startAxis": "Vertical" })",
       "0,0 20x20 | 0,20 20x20 | 20,0 20x20 | 0,0 1x1"},
      {R"("GridLayout": { "cellSize": [20, 20], "constraint": "FixedRows", "constraintCount": 1, "alignment": "UpperRight" })",
       "40,0 20x20 | 60,0 20x20 | 80,0 20x20 | 0,0 1x1"},
      {R"("FlowLayout": { "spacing": [2, 3], "padding": [26, 0, 0, 1] })",
       "26,1 12x8 | 40,1 20x8 | 26,12 40x16 | 0,0 1x1"},
  };
  for (const auto& row : cases) {
    SceneObject& group = Make(fmt::format(R"({{ "Rect": {{ "size": [100, 50] }}, {}, {} }})", row.group, children));
    EXPECT_EQ(PlacesIn(group), row.places) << row.group;
  }
}

TEST_F(CanvasLayoutTest, FittersFollowTheirContents) {
  SceneObject& panel =
      Make(R"({ "Rect": { "at": "UpperLeft" }, "SizeFitter": { "width": "Preferred", "height": "Preferred" },
    "ColumnLayout": { "padding": [2, 2, 2, 2], "spacing": 1, "widths": "Preferred", "heights": "Preferred" },
    "children": [
      { "name": "row", "RowLayout": { "widths": "Preferred", "heights": "Preferred" }, "children": [
        { "name": "x", "LayoutElement": { "preferredWidth": 30, "preferredHeight": 10 } },
        { "name": "y", "LayoutElement": { "preferredWidth": 20, "preferredHeight": 12 } } ] },
      { "name": "z", "LayoutElement": { "preferredWidth": 10, "preferredHeight": 5 } } ] })");
  const Rect& rect = *Rect::Of(&panel);
  EXPECT_EQ(rect.GetSize(), glm::vec2(54, 22));
  panel.Find("row/x").GetComponent<LayoutElement>().SetPreferredWidth(100);
  panel.Find("z").SetActive(false);
  Layout::settle();
  EXPECT_EQ(rect.GetSize(), glm::vec2(124, 16));
  Destroy(panel.Find("row/y"));
  Layout::settle();
  EXPECT_EQ(rect.GetSize(), glm::vec2(104, 14));
}

TEST_F(CanvasLayoutTest, TextsNeedTheirMarginsToo) {
  create_directory_symlink(std::filesystem::current_path() / "content/Fonts", folder / "Fonts");
  const SceneObject& text = Make(R"({ "SizeFitter": { "height": "Least" },
    "Text": { "font": "Fonts/Plain", "text": "a", "margins": [0, 3, 0, 4] } })");
  EXPECT_EQ(Rect::Of(&text)->GetSize().y, 12 + 7);
}

TEST_F(CanvasLayoutTest, ComesToRestInWhatIsInfinitelyLarge) {
  SceneObject& panel = Make(R"({ "Rect": { "size": [10, "infinity"] }, "children": [
    { "name": "list", "Rect": { "at": "Fill" }, "SizeFitter": { "height": "Preferred" },
      "ColumnLayout": { "heights": "Preferred" },
      "children": [ { "name": "entry", "LayoutElement": { "preferredHeight": 5 } } ] } ] })");
  EXPECT_EQ(Rect::Of(&panel.Find("list"))->GetSize(), glm::vec2(10, 5));
}

// The two columns keep each other equally wide: each change of a size is answered by another one.
TEST_F(CanvasLayoutTest, ListenersMayLayOutAgain) {
  SceneObject& row = Make(R"({ "Rect": { "size": [500, 20] }, "RowLayout": { "widths": "Preferred" }, "children": [
      { "name": "a", "LayoutElement": { "preferredWidth": 30 } }, { "name": "b", "LayoutElement": { "preferredWidth": 20 } },
      { "name": "c", "LayoutElement": { "preferredWidth": 5 } } ] })");
  auto& first = row.Find("a").GetComponent<LayoutElement>();
  auto& second = row.Find("b").GetComponent<LayoutElement>();
  int heard = 0;
  const Subscription resized = Rect::Of(&row.Find("a"))->Resized.Subscribe([&] {
    ++heard;
    second.SetPreferredWidth(first.GetPreferred().x);
    Layout::rebuild(second.GetObject());
    EXPECT_EQ(Rect::Of(&row.Find("b"))->GetSize().x, first.GetPreferred().x);
  });
  first.SetPreferredWidth(100);
  Layout::settle();
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(PlacesIn(row), "0,0 100x0 | 100,0 100x0 | 200,0 5x0");
}

TEST_F(CanvasLayoutTest, LaysOutOnlyWhatChanged) {
  std::string columns;
  for (int i = 0; i < 10; ++i)
    columns += fmt::format(R"({}{{ "name": "{}", "CountingColumn": {{ "heights": "Preferred" }}, "children": [
      {{ "name": "text", "LayoutElement": {{ "preferredHeight": 10 }} }} ] }})",
                           i ? "," : "", i);
  SceneObject& root = Make(fmt::format(
      R"({{ "Rect": {{ "size": [100, 400] }}, "CountingColumn": {{ "heights": "Preferred" }}, "children": [{}] }})",
      columns));
  arranged = 0;
  loop.Step();
  EXPECT_EQ(arranged, 0);
  // The same height in another way: the branch itself, and nobody around it.
  auto& element = root.Find("4/text").GetComponent<LayoutElement>();
  element.SetMinHeight(5);
  Layout::settle();
  EXPECT_LE(arranged, 2);
  arranged = 0;
  element.SetPreferredHeight(20);
  Layout::settle();
  EXPECT_LE(arranged, 4);
  EXPECT_EQ(Rect::Of(&root.Find("4"))->GetSize().y, 20);
}

TEST_F(CanvasLayoutTest, GoesOnAfterMistakesOfOthers) {
  LogCapture log;
  SceneObject& column = Make(R"({ "Rect": { "size": [10, 10] }, "CountingColumn": { "heights": "Filled" },
    "children": [ { "name": "a" }, { "name": "b" } ] })");
  const auto fail = [] { throw Error("a mistake"); };
  bool isHeard = false;
  const Subscription settled = Layout::Settled.Subscribe(fail);
  const Subscription first = Rect::Of(&column.Find("a"))->Resized.Subscribe(fail);
  const Subscription second = Rect::Of(&column.Find("b"))->Resized.Subscribe([&] { isHeard = true; });
  fails = true;
  Rect::Of(&column)->SetHeight(20);
  Layout::stepFrame();
  EXPECT_EQ(log.lines.size(), 2u);
  Rect::Of(&column)->SetHeight(30);
  Layout::stepFrame();
  EXPECT_EQ(log.lines.size(), 4u);
  EXPECT_TRUE(isHeard);
  EXPECT_EQ(PlacesIn(column), "0,0 0x15 | 0,15 0x15");
}

TEST_F(CanvasLayoutTest, NamesMistakesOfContent) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {R"({ "Rect": { "at": "Fill", "margins": [1, 1, 1, 1], "pivot": [0, 0] } })",
       R"(made1.json: Rect.pivot: "margins" come last)"},
      {R"({ "children": [ { "RowLayout": { "gap": 3 } } ] })",
       "made2.json: children[0].RowLayout.gap: there is no such field"},
      {R"({ "ScrollView": { "content": "@lost" } })",
       R"(made3.json: ScrollView.content: there is no object "lost" in this file)"},
  };
  for (const auto& [json, mistake] : cases) {
    try {
      Make(json);
      ADD_FAILURE() << json;
    } catch (const ContentError& error) {
      EXPECT_EQ(error.what(), mistake);
    }
  }
}

}  // namespace
}  // namespace Engine
