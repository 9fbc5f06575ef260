/*
 * Loads content written by the tests themselves and checks the objects that come of it. Two
 * components made for the purpose, Everything with fields of many kinds and Panel with operations
 * to call, receive what the files say. A test writes its files, loads them by address, mostly
 * copies the template's original, and looks at the copy. Further tests cover overrides in placed
 * templates, sprite sheets, tile maps, and scenes that load over several steps of the loop.
 */
#include "TestContent.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/BoundEvent.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/TileMap.h"
#include "engine/shape/Collider2D.h"

namespace Engine {
namespace {

// The gap before 4 shows that a name is turned into its value and not into its position.
ENUM(Mood, Calm, Angry = 4)
ENUM(Trait, None, Big = 1, Fast = 2)
FLAGS(Trait)

struct Pair {
  std::string key;
  // A pair in a file may leave out its weight, and then this value stays.
  float weight = 1;
  Ref<SceneObject> object;
};

class Panel : public Component {
 public:
  int applied = 0, page = 0;
  std::string title;
  Ref<SceneObject> target;
  void Apply() { ++applied; }
  void SetPage(int number) { page = number; }
  void SetTitle(std::string_view text) { title = text; }
  void PointAt(const Ref<SceneObject>& object) { target = object; }
  // No fields are named here, so what the tests find in a panel was put there by its operations.
  EDITOR(Panel, Component)
  BINDABLE(Panel, Component, Apply, SetPage, SetTitle, PointAt)
};

class Everything : public Component {
 public:
  int number = 1;
  float factor = 1;
  bool flag = false;
  // The file leaves this key out, so the test can see that a default survives loading.
  std::string text = "as it was";
  Mood mood = Mood::Calm;
  Trait traits = Trait::None;
  glm::vec3 point;
  std::vector<Pair> pairs;
  std::map<Trait, int> counts;
  std::optional<float> maybe;
  OptionalRef<Panel> panel;
  OptionalRef<Everything> prefab;
  BoundEvent<int> chosen;
  // These names are the keys that the files below use for the component.
  EDITOR(Everything, Component, number, factor, flag, text, mood, traits, point, pairs, counts, maybe, panel, prefab,
         chosen)
};

using ContentTest = TestContent;

TEST_F(ContentTest, FieldsOfAllKindsAreFilled) {
  // Of the operations in "chosen", SetPage has nothing behind it and takes the event's own number,
  // while the others bring a fixed value or need none. A text runs to the end of the line, so
  // "Page two" keeps its space. "Everything#2" is a second component of the same class, and
  // "@self" in a field for a Panel means the Panel on that object.
  Write("Templates/All.json", R"({
    "name": "All", "tag": "Sample", "layer": "Units", "position": [1, 2, 3],
    "Panel": {},
    "Everything": { "number": 7, "factor": 0.5, "flag": true, "mood": "Angry", "traits": "Big, Fast",
      "point": [1, 2, 3], "pairs": [ { "key": "a", "object": "@arm/hand" }, { "weight": 2 } ],
      "counts": { "Big, Fast": 3 }, "maybe": 4, "panel": "@self", "prefab": "Templates/Other",
      "chosen": ["@self SetPage", "@self Panel.Apply", "@arm SetActive false", "@self SetTitle Page two",
                 "@self PointAt @arm/hand"] },
    "Everything#2": { "enabled": false, "panel": "@arm" },
    "children": [ { "name": "arm", "Panel": {}, "children": [ { "name": "hand" } ] } ] })");
  // This template refers back to the first. Such a circle is allowed because both are references,
  // and neither contains the other.
  Write("Templates/Other.json", R"({ "Everything": { "prefab": "Templates/All" } })");
  const auto file = Assets::load<Template>("Templates/All");
  SceneObject& all = Instantiate(file->GetOriginal());
  EXPECT_EQ(all.tag, "Sample");
  EXPECT_EQ(all.layer, Layers::number("Units"));
  EXPECT_EQ(all.transform.GetPosition(), glm::vec3(1, 2, 3));
  const auto both = all.GetComponents<Everything>();
  ASSERT_EQ(both.size(), 2u);
  const Everything& filled = *both[0];
  EXPECT_EQ(filled.number, 7);
  EXPECT_EQ(filled.text, "as it was");
  EXPECT_EQ(filled.mood, Mood::Angry);
  EXPECT_EQ(filled.traits, Trait::Big | Trait::Fast);
  EXPECT_EQ(filled.pairs[0].object, &all.Find("arm/hand"));
  EXPECT_EQ(filled.pairs[1].weight, 2);
  EXPECT_EQ(filled.counts.at(Trait::Big | Trait::Fast), 3);
  EXPECT_EQ(filled.maybe, 4);
  EXPECT_EQ(filled.panel, &all.GetComponent<Panel>());
  EXPECT_EQ(filled.prefab->GetObject().name, "Other");
  // References within a file lead to the new copy, but one to another template leads to that
  // file's original.
  EXPECT_EQ(filled.prefab->prefab, &file->GetOriginal().GetComponent<Everything>());
  EXPECT_EQ(both[1]->panel, &all.Find("arm").GetComponent<Panel>());
  EXPECT_FALSE(both[1]->IsEnabled());
  EXPECT_TRUE(filled.chosen.IsHeard());
  EXPECT_FALSE(both[1]->chosen.IsHeard());
  // One call runs all five operations, so the page becomes 5 and the arm is switched off.
  filled.chosen(5);
  EXPECT_EQ(filled.panel->page, 5);
  EXPECT_EQ(filled.panel->applied, 1);
  EXPECT_EQ(filled.panel->title, "Page two");
  EXPECT_EQ(filled.panel->target, &all.Find("arm/hand")) << "of the copy, not of the file's original";
  EXPECT_FALSE(all.Find("arm").IsActive());
}

TEST_F(ContentTest, PlacedTemplatesTakeOverrides) {
  Write("UI/Button.json", R"({ "Everything": { "number": 1, "text": "Button", "panel": "@label" },
    "children": [ { "name": "label", "Panel": {}, "Everything": { "text": "Label" } } ] })");
  // A child with the name of one in the template changes that one, and a new name adds a child. So
  // "label" gets another text, "extra" is added, and there are two children in the end. Keys left
  // out keep the template's values: the number becomes 2, the text stays "Button".
  Write("UI/Dialog.json", R"({ "children": [
    { "template": "UI/Button", "name": "ok", "Everything": { "number": 2 },
      "children": [ { "name": "label", "Everything": { "text": "OK" } }, { "name": "extra" } ] } ] })");
  const SceneObject& dialog = Instantiate(Assets::load<Template>("UI/Dialog")->GetOriginal());
  const SceneObject& ok = dialog.Find("ok");
  EXPECT_EQ(ok.GetComponent<Everything>().number, 2);
  EXPECT_EQ(ok.GetComponent<Everything>().text, "Button");
  EXPECT_EQ(ok.GetComponent<Everything>().panel, &ok.Find("label").GetComponent<Panel>());
  EXPECT_EQ(ok.Find("label").GetComponent<Everything>().text, "OK");
  EXPECT_EQ(ok.GetChildren().size(), 2u);

  Write("UI/GoButton.json", R"({ "template": "UI/Button" })");
  // Without a name in the file the object is called after the file, not after the template it
  // builds on.
  EXPECT_EQ(Assets::load<Template>("UI/GoButton")->GetOriginal().name, "GoButton");
}

TEST_F(ContentTest, SheetsAreCutIntoSpritesAndClips) {
  WritePicture("Units/Shadows.png", 4, 4);
  Write("Units/Shadows.json", R"({
    "sprites": { "S": { "rectangle": [0, 1, 2, 3], "pivot": [1, 3] }, "M": { "rectangle": [2, 0, 2, 2] } },
    "clips": { "grow": { "frames": ["S", "M", "M"], "framesPerSecond": 4, "events": { "end": 0.5, "go": 0 } } } })");
  const auto small = Assets::load<Sprite>("Units/Shadows/S");
  // Files count pixels from the top, sprites from the bottom: in a rectangle 3 high, a pivot 3
  // down is at height 0.
  EXPECT_EQ(small->pivot, glm::vec2(1, 0));
  EXPECT_EQ(small->texture->Get(small->corner.x, small->corner.y), (Pixel{4, 4, 4, 255}));
  const auto clip = Assets::load<SpriteClip>("Units/Shadows/grow");
  EXPECT_EQ(clip->At(0.1f), small.get());
  // At 4 frames per second each frame lasts 0.25, so that moment already shows the second one.
  // Beyond the end the last frame stays, and here it is the same sprite.
  EXPECT_EQ(clip->At(0.25f), clip->At(9));
  // Events are sorted by time, although "end" is written first.
  EXPECT_EQ(clip->events[0].name, "go");
  EXPECT_FLOAT_EQ(clip->GetLength(), 0.75f);
  WritePicture("Units/Other/Plain.png", 3, 1);
  // A picture without a JSON file beside it is one sprite of its full size, found at the picture's
  // own address.
  EXPECT_EQ(Assets::load<Sprite>("Units/Other/Plain")->size, glm::ivec2(3, 1));
  const auto all = Assets::loadGroup<Sprite>("Units");
  // The group is there after a step of the loop, so its result must not be asked for before.
  loop.Step();
  std::vector<std::string> names;
  for (const auto& sprite : all.GetResult()) names.push_back(sprite->address);
  EXPECT_EQ(names, (std::vector<std::string>{"Units/Other/Plain", "Units/Shadows/S", "Units/Shadows/M"}));
  EXPECT_EQ(all.GetResult()[1], small);  // in use, so not loaded again
}

TEST_F(ContentTest, MapsOfTheTileEditorAreTemplates) {
  WritePicture("Maps/Tiles/Set.png", 4, 2);
  // Tile numbers run row by row from the top, and 0 is an empty cell. 2147483650 is 2 plus the
  // highest of 32 bits, by which the tile editor marks a tile as mirrored from left to right.
  Write("Maps/Small.tmj", R"({ "orientation": "orthogonal", "renderorder": "right-down", "infinite": false,
    "width": 3, "height": 2, "tilewidth": 2, "tileheight": 2,
    "tilesets": [ { "firstgid": 1, "image": "Tiles/Set.png", "tilewidth": 2, "tileheight": 2, "columns": 2,
                    "tilecount": 2, "margin": 0, "spacing": 0 } ],
    "layers": [ { "type": "group", "name": "Grid", "layers": [
      { "type": "tilelayer", "name": "walls", "visible": false, "width": 3, "height": 2,
        "properties": [ { "name": "tex_width", "type": "int", "value": 512 } ],
        "data": [0, 1, 2147483650, 0, 0, 1] },
      { "type": "objectgroup", "name": "misc", "objects": [
        { "name": "start", "type": "", "x": 3, "y": 1, "width": 0, "height": 0, "point": true },
        { "name": "", "type": "Panel", "x": 1, "y": 1, "width": 4, "height": 2 },
        { "name": "", "type": "Border", "x": 0, "y": 0, "width": 6, "height": 4 } ] } ] } ] })");
  const SceneObject& map = Instantiate(Assets::load<Template>("Maps/Small")->GetOriginal());
  EXPECT_EQ(map.GetComponent<TileMap>().size, glm::ivec2(3, 2));
  const auto& walls = map.Find("Grid/walls").GetComponent<TileLayer>();
  EXPECT_FALSE(walls.IsEnabled());
  EXPECT_EQ(walls.GetComponent<MapProperties>().GetNumber("tex_width", 1024), 512);
  // Heights are negated, so the upper row is -1 and the lower one -2.
  EXPECT_EQ(walls.GetLowestCell(), glm::ivec2(0, -2));
  EXPECT_EQ(walls.GetTile({1, -1}).sprite->corner, glm::ivec2(0, 0));
  EXPECT_TRUE(walls.GetTile({2, -1}).flipX);
  EXPECT_TRUE(walls.HasTile({2, -2}));
  // A cell beyond the layer's width counts as empty and is no error.
  EXPECT_FALSE(walls.HasTile({0, -1}) || walls.HasTile({3, -1}));
  EXPECT_EQ(map.Find("Grid/misc/start (TRS)").transform.GetPosition(), glm::vec3(3, -1, 0));
  const auto& panel = *map.GetComponentInChildren<Panel>();
  // The object sits at its upper left corner, so the middle of its 4 x 2 box is 2 to the right and
  // 1 down.
  EXPECT_EQ(panel.GetComponent<BoxCollider2D>().GetOffset(), glm::vec2(2, -1));
  const auto& frame = map.GetComponentInChildren<MapOutlines>()->outlines;
  // The next check reads the second outline, so the test has to stop here if there are fewer.
  ASSERT_EQ(frame.size(), 2u);
  EXPECT_LT(signedArea(frame[1]), 0);
}

TEST_F(ContentTest, ScenesComeInBesideOthersAndWakeWhenAllowed) {
  // The first object refers to one that comes after it, so references cannot be resolved while the
  // list is still being read.
  Write("Scenes/Game.json", R"({ "children": [
    { "name": "first", "Everything": { "panel": "@second" } }, { "name": "second", "Panel": {} } ] })");
  const auto loading = Scenes::loadAsync("Game");
  // Set before the first step, this holds the scene back. Progress then waits at 0.9, and the
  // scene cannot be found yet, however many of these steps follow.
  loading->allowActivation = false;
  for (int i = 0; i < 5; ++i) loop.Step();
  EXPECT_FLOAT_EQ(loading->progress, 0.9f);
  EXPECT_EQ(Scenes::find("Game"), nullptr);
  loading->allowActivation = true;
  loop.Step();
  Scene& scene = *loading->finished.GetResult();
  // New objects go into the active scene, which the object created below depends on.
  Scenes::setActive(scene);
  EXPECT_EQ(Scenes::findComponent<Everything>()->panel, Scenes::findComponent<Panel>());
  EXPECT_EQ(CreateObject("new").GetScene(), &scene);
  EXPECT_THROW(Scenes::load("Nowhere"), ContentError);
  Scenes::loadAsync("Game")->allowActivation = false;  // never comes in, and leaves nothing behind
  loop.Step();
}

}  // namespace
}  // namespace Engine
