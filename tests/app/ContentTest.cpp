#include <gtest/gtest.h>

#include "core/ColorUtils.h"
#include "data/Settings.h"
#include "engine/loop/Loop.h"
#include "engine/scene/ContentCheck.h"
#include "engine/scene/Keyframes.h"
#include "engine/scene/Record.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/text/Font.h"

namespace Engine {
namespace {

// tools/check-content shows what this finds.
TEST(Content, HasNoMistakes) {
  Loop loop(Loop::Pace::Driven);
  const std::array folders{
      ContentFolder::Of<Template>("Templates/"),
      ContentFolder::Of<Template>("Maps/"),
      ContentFolder::Of<Template>("UI/"),
      ContentFolder::Of<Template>("Pools/"),
      ContentFolder::Of<Keyframes>("Keyframes/"),
      ContentFolder::Of<Font>("Fonts/"),
      ContentFolder::Of<Record<Data::Assets::Units::Settings>>("Settings/Units/"),
      ContentFolder::Of<Record<Data::Assets::Projectiles::Settings>>("Settings/Projectiles/"),
      ContentFolder{"Settings/Palette",
                    [](std::string_view) {
                      for (const auto& entry : enumMembers<Global::ColorEntry>) Core::ColorUtils::ToColor(entry.value);
                    }},
      ContentFolder{"Scenes/", [](std::string_view address) { Scenes::check(address); }},
      // Others read and check these.
      ContentFolder{"Database/", nullptr},
      ContentFolder{"Data/", nullptr},
      ContentFolder{"Sounds/", nullptr},
      ContentFolder{"Music/", nullptr},
      ContentFolder{"Audio", nullptr},
      ContentFolder{"Input", nullptr},
      ContentFolder{"Layers", nullptr},
      ContentFolder{"README", nullptr},
  };
  for (const std::string& mistake : findContentMistakes(folders)) {
    fmt::print("{}\n", mistake);
    ADD_FAILURE();
  }
}

}  // namespace
}  // namespace Engine
