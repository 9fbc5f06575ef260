#include "engine/canvas/Palette.h"

#include <fstream>

#include <gtest/gtest.h>

#include "engine/canvas/Text.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Content.h"
#include "engine/scene/Template.h"

namespace Engine {
namespace {

TEST(Palette, ColoursFollowTheTheme) {
  const auto folder = std::filesystem::path(testing::TempDir()) / "Palette";
  std::filesystem::create_directories(folder / "Settings");
  std::ofstream(folder / "Settings/Palette.json") << R"({
    "Default": { "plain": "#ff0000", "bright": "#00ff00" }, "Night": { "plain": "#000000", "bright": "#0000ff" } })";
  std::ofstream(folder / "Label.json") << R"({ "Text": {}, "PaletteColour": { "entry": "plain" } })";
  std::ofstream(folder / "Bad.json") << R"({ "PaletteColour": { "entry": "plane" } })";
  Content::setRoot(folder);
  Assets::forget();
  {
    Loop loop(Loop::Pace::Driven);
    SceneObject& label = Instantiate(Assets::load<Template>("Label")->GetOriginal());
    const glm::vec4& colour = label.GetComponent<Text>()->colour;
    EXPECT_EQ(colour, glm::vec4(1, 0, 0, 1));
    label.GetComponent<PaletteColour>()->SetEntry("bright");
    EXPECT_EQ(colour, glm::vec4(0, 1, 0, 1));
    label.SetActive(false);
    Palette::setTheme("Night");
    label.SetActive(true);
    EXPECT_EQ(colour, glm::vec4(0, 0, 1, 1));
    Palette::setTheme("Default");
    EXPECT_EQ(colour, glm::vec4(0, 1, 0, 1));
    EXPECT_THROW(Palette::setTheme("Day"), KeyNotFoundError);
    try {
      Assets::load<Template>("Bad");
      ADD_FAILURE();
    } catch (const ContentError& error) {
      EXPECT_STREQ(error.what(), "Bad.json: PaletteColour.entry: the palette has no colour \"plane\"");
    }
  }
  Content::setRoot("content");
  Assets::forget();
}

}  // namespace
}  // namespace Engine
