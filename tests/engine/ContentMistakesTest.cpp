/*
 * Breaks one content file at a time and compares the list of mistakes that the content check
 * returns. The fixture writes a small, faultless set of files that refer to each other, and Check
 * runs the loaders over all of them with an emptied cache. The large table replaces a file,
 * expects one message and puts the file back. Two further tests look at the JSON reader, which
 * repairs small slips and reports them, and at templates that are missing or lead back to
 * themselves.
 */
#include <gmock/gmock.h>

// Whatever is wrong with a content file, one message tells its file and key.

#include "TestContent.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Palette.h"
#include "engine/device/Controls.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/ContentCheck.h"
#include "engine/scene/ContentJson.h"
#include "engine/scene/Keyframes.h"
#include "engine/scene/Record.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/text/Font.h"

namespace Engine {
namespace {

// A little of everything, without a mistake. The scene shows a dialog, the dialog a button, the button a sprite.
struct ContentMistakes : TestContent {
  // The files lean on each other, so a change here can shift the messages expected below. A broken
  // sprite sheet, for instance, is met again through the button, the dialog and the scene, which
  // is what puts the single message to the test.
  ContentMistakes() {
    // The picture's 8 x 8 pixels are exactly the frame's rectangle. The row with a rectangle
    // beyond the picture names this size in its message.
    WritePicture("UI/Kit.png", 8, 8);
    Write("UI/Kit.json", R"({ "sprites": { "frame": { "rectangle": [0, 0, 8, 8] } },
                              "clips": { "glow": { "frames": ["frame"] } } })");
    Write("Templates/Button.json",
          R"({ "Image": { "sprite": "UI/Kit/frame" }, "Button": { "clicked": "@self SetActive false" } })");
    Write("Templates/Dialog.json", R"({ "children": [ { "template": "Templates/Button", "name": "ok" } ] })");
    Write("Scenes/Menu.json", R"({ "children": [ { "name": "dialog", "template": "Templates/Dialog" } ] })");
    Write("Keyframes/Lid.json", R"({ "states": { "shut": { "set": { "position": [[0, [0, 0, 0]]] } } } })");
    // At 4 x 2 pixels the picture holds two tiles of 2 x 2. Counted from the first number 1 they
    // are tiles 1 and 2, so 3 serves below as a tile that no tileset has.
    WritePicture("Maps/Tiles/Set.png", 4, 2);
    Write("Maps/Yard.tmj", Map("1, 2", ""));
    Write("Fonts/Plain.json", R"({ "faces": ["Plain.bdf"] })");
    // The source is relative to the working directory, so the tests have to run where the content
    // folder lies. The Fonts folder must exist by now, as it does once Plain.json is written:
    // without it, std::filesystem::copy would create a file of that name.
    std::filesystem::copy("content/Fonts/Plain.bdf", folder / "Fonts");
    Write("Settings/Palette.json", R"({ "Default": { "plain": "#ffffff" } })");
    Write("Languages/en.json", R"({ "yes": "Yes" })");
    // The key's list names an action, which has to stand among the actions of the same file. A row
    // below leaves the actions out and gets the mistake at the key.
    Write("Input.json", R"({ "actions": { "Jump": 1 }, "maps": [ { "name": "Keys", "keys": { "W": ["Jump"] } } ] })");
    WriteSound("Sounds/bell.wav", 100);
    Write("Audio.json", R"({ "buses": { "All": { "mixer": "Effects" } }, "groups": { "bell": { "bus": "All" } },
                             "playlists": { "night": ["Sounds/bell"] } })");
  }

  // Makes a map of 2 x 1 cells, with the tile numbers and the rest of its one object put in. The
  // object's text follows its name directly, so unless it is empty it must begin with a comma, as
  // in: , "type": "Graphic".
  static std::string Map(std::string_view tiles, std::string_view object) {
    // Braces of the JSON are doubled, because fmt takes single ones for places to fill in.
    return fmt::format(R"({{ "orientation": "orthogonal", "infinite": false, "width": 2, "height": 1,
      "tilewidth": 2, "tileheight": 2, "tilesets": [ {{ "firstgid": 1, "image": "Tiles/Set.png", "tilewidth": 2,
      "tileheight": 2, "columns": 2, "tilecount": 2, "margin": 0, "spacing": 0 }} ], "layers": [
      {{ "type": "tilelayer", "name": "floor", "width": 2, "height": 1, "data": [{}] }},
      {{ "type": "objectgroup", "name": "things", "objects": [ {{ "name": "it" {} }} ] }} ] }})",
                       tiles, object);
  }

  std::vector<std::string> Check() {
    // Without this, files loaded by an earlier check could be served from memory, and the changed
    // text would not be read at all.
    Assets::forget();
    static constexpr std::array json{".json"}, face{".bdf"};
    // Maps stands here twice, since its folder holds pictures that are cut as sheets and maps that
    // are loaded as templates. Palette, controls and audio read fixed files of their own, so their
    // checks ignore the address and simply use or build the object. The latter two take the
    // running loop, which therefore has to exist. Entries with nullptr have no check to run, yet a
    // damaged Plain.bdf is expected under its own name, as the font in Plain.json draws on it.
    const std::array folders{
        ContentFolder::Of<SpriteSheet>("UI/"),
        ContentFolder::Of<SpriteSheet>("Maps/"),
        ContentFolder::Of<Template>("Templates/"),
        ContentFolder::Of<Template>("Maps/"),
        ContentFolder{"Scenes/", json, Scenes::check},
        ContentFolder::Of<Keyframes>("Keyframes/"),
        ContentFolder::Of<Font>("Fonts/"),
        ContentFolder::Of<Sound>("Sounds/"),
        ContentFolder::Of<Record<std::map<std::string, std::string>>>("Languages/"),
        ContentFolder{"Settings/Palette", json, [](std::string_view) { Palette::colour("plain"); }},
        ContentFolder{"Input", json, [](std::string_view) { Controls controls(Loop::Get()); }},
        ContentFolder{"Audio", json, [](std::string_view) { Audio audio(Loop::Get()); }},
        ContentFolder{"Layers", json, nullptr},
        ContentFolder{"Fonts/", face, nullptr},
    };
    return findContentMistakes(folders);
  }
  // Gives the bytes of a file as they are, which serves both to put a file back and to cut one off
  // in the middle.
  std::string Read(const std::string& file) { return Content::readFile(file); }
};

TEST_F(ContentMistakes, AreToldOnceWithFileAndKey) {
  // The untouched files have to pass first. Otherwise a message further down could stem from the
  // fixture and not from the text that was put in, so the test stops here if they fail.
  ASSERT_EQ(Check(), std::vector<std::string>());
  struct Wrong {
    // The text replaces the whole file. The mistake is the beginning of what is told after the
    // file's name and a colon, so it may leave off the end of a long message.
    std::string text, mistake;
  };
  // Keys are joined by points and places in lists count from 0: position[1][1] is the second part
  // of the second moment, where 5 stands instead of three numbers. Two numbers are too large in
  // different ways: 1e39 fits a double but not a float, and is told with the component's name,
  // whereas 1e999 exceeds a double as well and is told with the bare key. The cut-off texts are
  // read while this table is built, before any file is changed.
  const std::pair<std::string, std::vector<Wrong>> files[] = {
      {"Templates/Button.json",
       {{"", "line 1: there is nothing in this file"},
        {"{\n \"name\": }", "line 2: a value is missing before }"},
        {"{ \"name\": \"\xff\" }", "line 1: a letter is not written in UTF-8"},
        {std::string(100000, '['), "too many things stand inside of each other"},
        {R"({ "name": "a", "name": "b" })", "line 1: the key \"name\" is written twice in one object"},
        {"[]", "an object is expected"},
        {R"({ "colour": 1 })", "colour: objects have no such key"},
        {R"({ "layer": "Sky" })", "layer: there is no layer \"Sky\""},
        {R"({ "children": {} })", "children: a list of objects is expected"},
        {R"({ "Nobody": {} })", "Nobody: there is no component \"Nobody\""},
        {R"({ "Graphic": {} })", "Graphic: this class is abstract"},
        {R"({ "Image": 5 })", "Image: the component's fields are expected"},
        {R"({ "Image": { "sprit": "UI/Kit/frame" } })", "Image.sprit: there is no such field"},
        {R"({ "Image": { "sprite": "UI/Kit/fram" } })", "Image.sprite: there is no Sprite at \"UI/Kit/fram\""},
        {R"({ "Image": { "sprite": "UI/Kid/frame" } })", "Image.sprite: there is no Sprite at \"UI/Kid/frame\""},
        {R"({ "Image": { "kind": "Slicd" } })", "Image.kind: \"Slicd\" is none of: Simple, Sliced, Tiled, Filled"},
        {R"({ "Image": { "colour": "reddish" } })",
         "Image.colour: a colour is expected, as \"#rrggbb\" or \"#rrggbbaa\""},
        {R"({ "Image": { "fillAmount": "x" } })", "Image.fillAmount: a number is expected"},
        {R"({ "Image": { "fillAmount": 1e39 } })", "Image.fillAmount: the number is too large"},
        {R"({ "Image": { "fillAmount": 1e999 } })", "fillAmount: the number is too large"},
        {R"({ "Canvas": { "order": 3000000000 } })",
         "Canvas.order: a whole number from -2147483648 to 2147483647 is expected"},
        {R"({ "CameraBrain": { "customBlends": [ {}, { "form": "a" } ] } })",
         "CameraBrain.customBlends[1].form: there is no such field"},
        {R"({ "Button": { "target": "@nose" } })", "Button.target: there is no object \"nose\" in this file"},
        {R"({ "Button": { "target": "@self" } })", "Button.target: \"@self\" has no Graphic"},
        {R"({ "ScrollView": {} })", "ScrollView: \"content\" is missing"},
        {R"({ "Button": { "clicked": "@self Fly" } })", "Button.clicked: no component there has an operation \"Fly\""},
        {R"({ "Button": { "clicked": "@self SetInteractable" } })",
         "Button.clicked: \"SetInteractable\" needs a value behind it"},
        {R"({ "Slider": { "valueChanged": "@self SetValue nan" } })",
         "Slider.valueChanged: the operation takes a number, not \"nan\""},
        {R"({ "Text": { "text": "a" } })", "Text: \"font\" is missing"},
        {R"({ "PaletteColour": { "entry": "plane" } })", "PaletteColour.entry: the palette has no colour \"plane\""},
        {R"({ "template": "Templates/Buton" })", "template: there is no Template at \"Templates/Buton\""},
        {R"({ "VirtualCamera": { "follow": "Templates/Button" } })",
         "VirtualCamera.follow: a template cannot refer to itself"}}},
      {"Scenes/Menu.json",
       {{R"({ "Image": {} })", "a scene has no components"},
        {R"({ "children": [ 5 ] })", "children[0]: an object is expected"}}},
      {"UI/Kit.png",
       {{"", "this is no PNG picture"},
        {Read("UI/Kit.png").substr(0, 60), "the picture is damaged: read beyond end of data"}}},
      {"UI/Kit.json",
       {{R"([])", "a dictionary is expected"},
        {R"({ "sprite": {} })", "sprite: there is no such field"},
        {R"({ "sprites": [ { "rectangle": [0, 0, 8, 8] } ] })", "sprites: a dictionary is expected"},
        {R"({ "sprites": { "frame": { "rectangle": [0, 0, 8] } } })",
         "sprites.frame.rectangle: a list of 4 is expected"},
        {R"({ "sprites": { "frame": { "rectangle": [2147483647, 0, 8, 8] } } })",
         "sprites.frame: the rectangle must lie within 8 x 8 pixels"},
        {R"({ "clips": { "glow": { "frames": ["fame"] } } })", "clips.glow: there is no sprite \"fame\""}}},
      {"Keyframes/Lid.json",
       {{R"({ "states": [ {} ] })", "states: a dictionary is expected"},
        {R"({ "states": { "shut": { "secnds": 1 } } })", "states.shut.secnds: there is no such field"},
        {R"({ "states": { "shut": {} }, "start": "open" })", "start: there is no state \"open\""},
        {R"({ "states": { "shut": { "on": { "open": "" } } } })", "states.shut.on.open: there is no state \"\""},
        {R"({ "states": { "shut": { "set": { "position": [[0, [0, 0, 0]], [1, 5]] } } } })",
         "states.shut.set.position[1][1]: a list of 3 numbers is expected"},
        {R"({ "states": { "shut": { "set": { "active": [[1, true], [1, false]] } } } })",
         "states.shut.set.active[1]: moments stand in order"},
        {R"({ "states": { "shut": { "set": { "lid Image.size": [[0, 1]] } } } })",
         "states.shut.set.lid Image.size[0][1]: there is no Image.size"},
        {R"({ "states": { "shut": { "set": { "Imag.size": [[0, 1]] } } } })",
         "states.shut.set.Imag.size: there is no component \"Imag\""}}},
      {"Maps/Yard.tmj",
       {{"{}", "there is no width"},
        {Map("1", ""), "layers[0].data: there are not as many tiles as the layer has cells"},
        {Map("1, 3", ""), "layers[0].data[1]: no tileset has this tile"},
        {Map("1, 2", R"(, "type": "Graphic")"), "layers[1].objects[0]: Graphic is abstract"},
        {Map("1, 2", R"(, "type": "Image", "properties": [ { "name": "sprite", "value": "UI/none" } ])"),
         "layers[1].objects[0].properties[0].value: there is no Sprite at \"UI/none\""},
        {Map("1, 2", R"(, "type": "Border", "polygon": [])"),
         "layers[1].objects[0].polygon: an outline has three points or more"}}},
      {"Maps/Tiles/Set.png", {{"no picture", "this is no PNG picture"}}},
      {"Fonts/Plain.json",
       {{"{}", "faces: a font needs a face"},
        {R"({ "faces": ["Smal.bdf"] })", "faces: there is no font file \"Smal.bdf\""}}},
      {"Fonts/Plain.bdf", {{Read("Fonts/Plain.bdf").substr(0, 20000), "this is no font, or not all of it"}}},
      {"Settings/Palette.json",
       {{R"({ "Default": { "plain": "#fffff" } })",
         "Default.plain: a colour is expected, as \"#rrggbb\" or \"#rrggbbaa\""}}},
      {"Languages/en.json", {{R"({ "yes": 5 })", "yes: a text is expected"}}},
      {"Input.json",
       {{R"({ "actions": { "Jump": "W" } })", "actions.Jump: a whole number is expected"},
        {R"({ "maps": [ { "keys": { "Wow": [] } } ] })", "maps[0].keys.Wow: \"Wow\" is none of: None, A, B"},
        {R"({ "maps": [ { "keys": { "W": ["Jump"] } } ] })", "maps[0].keys.W: there is no action \"Jump\""}}},
      {"Audio.json",
       {{R"({ "groups": { "bell": { "bus": "All" } } })", "groups.bell: there is no bus \"All\""},
        {R"({ "buses": { "All": {} }, "groups": { "bel": { "bus": "All" } } })",
         "groups.bel: there is no sound \"Sounds/bel\""},
        {R"({ "buses": { "All": {} }, "groups": { "bell": { "bus": "All" } }, "alike": { "bell": ["bell"] } })",
         "alike.bell: \"bell\" has a sound already"},
        {R"({ "playlists": { "night": ["Music/night"] } })", "playlists.night: there is no sound \"Music/night\""},
        {R"({ "snapshots": { "quiet": { "Effects": 0 } } })", "snapshots.quiet: there is no mixer \"Effects\""}}},
      {"Sounds/bell.wav",
       {{"no sound", "Format not recognised."}, {Read("Sounds/bell.wav").substr(0, 100), "the sound is cut off"}}},
  };
  for (const auto& [file, wrongs] : files) {
    // Taken before the first wrong text is written, as the file is overwritten for each row.
    const std::string right = Read(file);
    for (const auto& [text, mistake] : wrongs) {
      Write(file, text);
      // ElementsAre with one matcher demands exactly one message in the whole list, so a follow-up
      // complaint from a file that uses the broken one fails the test too. The text is shortened
      // for the output because one row consists of 100000 brackets.
      EXPECT_THAT(Check(), testing::ElementsAre(testing::StartsWith(file + ": " + mistake))) << text.substr(0, 200);
    }
    // The next file is checked with this one in order again; left broken, it would add its own
    // message to every later row.
    Write(file, right);
  }
}

// Small slips are told with what they lack, and the text is read as it was meant.
TEST(ContentJson, IsReadAsItWasMeant) {
  // The first rows can be repaired, and the reading goes on after each slip. In the last three the
  // end of a text is in doubt, so nothing is read. Where a key comes twice, the later value wins.
  // A missing comma is told at the line of the value that follows it, not at the line where it
  // should have stood.
  const struct {
    // The meant text is in the compact form that dump writes, without spaces or line breaks. It is
    // empty where reading fails.
    const char *written, *meant;
    std::vector<std::string> told;
  } cases[] = {
      {"[{ \"a\": 1\n \"b\": 2 }\n { \"c\": 3 }]",
       R"([{"a":1,"b":2},{"c":3}])",
       {"line 2: a comma is missing before \"b\"", "line 3: a comma is missing before {"}},
      {"[1, 2,]", "[1,2]", {"line 1: there is a comma too many before ]"}},
      {"[1, , 2]", "[1,2]", {"line 1: there is a comma too many before ,"}},
      {"[{ \"a\": 0,5 }]", R"([{"a":0.5}])", {"line 1: numbers are written with a point, such as 0.5"}},
      {"[{ a: True }]",
       R"([{"a":true}])",
       {"line 1: a needs a \" before and after it", "line 1: True is written true"}},
      {"[{ \"a\" 1 }]", R"([{"a":1}])", {"line 1: a : is missing before 1"}},
      {"[{ \"a\": { \"b\": 1 },\n { \"c\": 2 }]", R"([{"a":{"b":1}},{"c":2}])", {"line 1: a } is missing before {"}},
      {"[{ \"a\": [1, 2 }]", R"([{"a":[1,2]}])", {"line 1: a ] is missing before }"}},
      {"[{ \"a\": 1 }}, 2]", R"([{"a":1},2])", {"line 1: there is a } too many"}},
      {"[{ \"a\": 1 },\n 2", R"([{"a":1},2])", {"line 2: the file ends before the [ of line 1 is closed by ]"}},
      {"[1, // one\n 2]", "[1,2]", {"line 1: there are no comments here"}},
      {R"({ "a": 1, "a": 2 })", R"({"a":2})", {"line 1: the key \"a\" is written twice in one object"}},
      {R"({ "a": "x, "b": 2 })", "", {"line 1: a \" is missing before b, or one too many"}},
      {R"({ 'a': 2 })", "", {"line 1: texts stand between two plain \""}},
      {"{ \"a\": \"x\n }", "", {"line 1: a text has no \" at its end"}}};
  for (const auto& one : cases) {
    std::vector<std::string> told;
    std::string read;
    try {
      // Slips that can be repaired arrive through the callback while the parser carries on. If it
      // gives up, the assignment does not take place, and the result stays empty as the table
      // expects.
      read = parseJson(one.written, [&](const std::string& mistake) { told.push_back(mistake); }).dump();
    } catch (const ContentError& error) {
      // The final error joins the same list, so one comparison covers both ways of telling.
      told.emplace_back(error.what());
    }
    // Result and messages are compared separately, since a text could be repaired without a word,
    // or be told rightly and read wrongly.
    EXPECT_EQ(read, one.meant) << one.written;
    EXPECT_EQ(told, one.told) << one.written;
  }
}

TEST_F(ContentMistakes, StandWhereAChainOfTemplatesBreaks) {
  // The dialog contains the button and the scene contains the dialog. The mistake belongs to the
  // dialog, whose key names the missing file, and the scene must not repeat it.
  std::filesystem::remove(folder / "Templates/Button.json");
  EXPECT_EQ(Check(), std::vector<std::string>{
                         "Templates/Dialog.json: children[0].template: there is no Template at \"Templates/Button\""});
  // A circle is told wherever one enters it.
  Write("Templates/Button.json", R"({ "template": "Templates/Dialog" })");
  // Button and dialog now contain each other, and each is loaded in its own right, so both have a
  // message. The scene enters the same circle through the dialog but adds none. Whole lists are
  // compared, so the order of the messages counts as well.
  EXPECT_EQ(Check(), (std::vector<std::string>{
                         "Templates/Button.json: template: a template cannot contain itself",
                         "Templates/Dialog.json: children[0].template: a template cannot contain itself"}));
  // Here one half of the circle is a reference in a field and the other half is containment.
  // Neither file contains itself, which is why both messages differ in wording from those above.
  Write("Templates/Button.json", R"({ "VirtualCamera": { "follow": "Templates/Dialog" } })");
  EXPECT_EQ(Check(),
            (std::vector<std::string>{
                "Templates/Button.json: VirtualCamera.follow: a template cannot refer to one that contains it",
                "Templates/Dialog.json: children[0].template: a template cannot contain one that refers to it"}));
}

}  // namespace
}  // namespace Engine
