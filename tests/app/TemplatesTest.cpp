#include <gtest/gtest.h>

#include "data/ViewSettings.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Record.h"
#include "engine/scene/Template.h"

namespace {

using Engine::Assets::list;

TEST(Templates, LoadWithTheirViewsAndSettings) {
  const Engine::Loop loop{Engine::Loop::Pace::Driven};
  for (const std::string& address : list<Engine::Template>("Templates"))
    EXPECT_NO_THROW(Engine::Assets::load<Engine::Template>(address)) << address;
  const auto expectTemplates = [&]<class T>(const std::string& group) {
    for (const std::string& address : list<Engine::Record<T>>(group))
      EXPECT_TRUE(Engine::Assets::load<Engine::Record<T>>(address)->value._template) << address;
  };
  expectTemplates.operator()<Data::Assets::Units::Settings>("Settings/Units");
  expectTemplates.operator()<Data::Assets::Projectiles::Settings>("Settings/Projectiles");
}

}  // namespace
