#include "views/marks/PaletteSwap.h"

#include <fstream>

#include <gtest/gtest.h>

#include "../LoggedErrors.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Content.h"
#include "engine/scene/Template.h"

namespace ScenoComponents {
namespace {

using Engine::Pixel;

// A sign drawn in two reds takes the colours of another sprite, whose pixels are paired with its own in their order.
TEST(PaletteSwap, TakesColoursByTheirOrderAndLeavesTheImageWhenThereAreTooFew) {
  const auto folder = std::filesystem::temp_directory_path() / fmt::format("quib-colours-{}", getpid());
  std::filesystem::create_directories(folder);
  std::filesystem::copy_file("content/Layers.json", folder / "Layers.json",
                             std::filesystem::copy_options::overwrite_existing);
  constexpr Pixel DARK{100, 0, 0, 255}, BRIGHT{200, 0, 0, 255}, GREEN{0, 255, 0, 255}, BLUE{0, 0, 255, 255}, CLEAR{};
  const auto draw = [&](const char* name, int width, std::vector<Pixel> pixels) {
    const int height = static_cast<int>(pixels.size()) / width;
    Engine::Texture(width, height, std::move(pixels)).Save(folder / name);
  };
  draw("reds.png", 4, {DARK, BRIGHT, BRIGHT, CLEAR});
  draw("framed.png", 4,
       {CLEAR, CLEAR, CLEAR, CLEAR,  //
        CLEAR, CLEAR, BLUE, CLEAR,   // comes after the lower row
        CLEAR, GREEN, BLUE, CLEAR});
  draw("few.png", 1, {GREEN, BLUE});

  const auto paletteOf = [&, loop = Engine::Loop(Engine::Loop::Pace::Driven)](const std::string& name,
                                                                              const std::string& fields) {
    std::ofstream(folder / (name + ".json"))
        << R"({ "Image": {}, "PaletteSwap": { "source": "reds", )" << fields << " } }";
    Engine::Content::setRoot(folder);
    Engine::SceneObject& sign = Engine::Instantiate(Engine::Assets::load<Engine::Template>(name)->GetOriginal());
    sign.GetComponent<PaletteSwap>().Swap();
    Engine::Content::setRoot("content");
    const Engine::Texture* palette = sign.GetComponent<Engine::Image>().palette;
    std::vector<Pixel> colours;
    if (palette)
      std::ranges::copy_if(palette->GetPixels(), std::back_inserter(colours), [](Pixel p) { return p.a > 0; });
    return colours;
  };
  const std::string trimmed = R"("swap": "framed", "borderLeft": 1, "borderRight": 1, "borderBottom": 1)";
  EXPECT_EQ(paletteOf("trimmed", trimmed), (std::vector{GREEN, BLUE})) << "the clear pixel says nothing";
  EXPECT_EQ(paletteOf("cleared", trimmed + R"(, "rejectTransparentSwapPixels": false)"), std::vector{GREEN});
  allowError("\"few\" has 2 colours for the 4 pixels of \"reds\"");
  EXPECT_EQ(paletteOf("lacking", R"("swap": "few")"), std::vector<Pixel>());
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace ScenoComponents
