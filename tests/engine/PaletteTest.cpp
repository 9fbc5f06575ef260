#include "engine/canvas/Palette.h"

#include "TestContent.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Template.h"

namespace Engine {
namespace {

using PaletteTest = TestContent;

TEST_F(PaletteTest, ColoursFollowTheTheme) {
  Write("Settings/Palette.json", R"({
    "Default": { "plain": "#ff0000", "bright": "#00ff00" }, "Night": { "plain": "#000000", "bright": "#0000ff" } })");
  Write("Label.json", R"({ "Image": {}, "PaletteColour": { "entry": "plain" } })");
  SceneObject& label = Instantiate(Assets::load<Template>("Label")->GetOriginal());
  const glm::vec4& colour = label.GetComponent<Image>().colour;
  EXPECT_EQ(colour, glm::vec4(1, 0, 0, 1));
  label.GetComponent<PaletteColour>().SetEntry("bright");
  EXPECT_EQ(colour, glm::vec4(0, 1, 0, 1));
  CreateObject("colour to come").AddComponent<PaletteColour>();
  label.SetActive(false);
  Palette::setTheme("Night");
  label.SetActive(true);
  EXPECT_EQ(colour, glm::vec4(0, 0, 1, 1));
  Palette::setTheme("Default");
  EXPECT_EQ(colour, glm::vec4(0, 1, 0, 1));
  EXPECT_THROW(Palette::setTheme("Day"), KeyNotFoundError);
}

}  // namespace
}  // namespace Engine
