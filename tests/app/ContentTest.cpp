#include <set>

#include <gtest/gtest.h>

#include "core/ColorUtils.h"
#include "data/Settings.h"
#include "database/Database.h"
#include "engine/audio/Audio.h"
#include "engine/draw/Sprite.h"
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

// Whatever rows name in other files: pictures, sounds and maps.
TEST(Content, RowsFindWhatTheyName) {
  Loop loop(Loop::Pace::Driven);
  const Audio audio(loop);
  Database::Load("content/Database");
  Database::InitUnmanagedParameters();
  std::set<std::string> mistakes;  // those of a skill's levels are often the same
  const auto expect = [&](bool exists, const Database::Row& row, const char* field, const std::string& what) {
    if (!exists)
      mistakes.insert(
          TableMistake{row.GetTable().GetName() + ".json", row.name(), field, "there is no " + what}.ToText());
  };
  const auto expectAsset = [&]<class T>(std::type_identity<T>, const Database::Row& row, const char* field,
                                        std::string_view folder, const Database::Text& name) {
    const std::string address = fmt::format("{}/{}", folder, name.value_or(""));
    expect(Assets::tryLoad<T>(address) != nullptr, row, field, address);
  };
  constexpr std::type_identity<SpriteSheet> sheet;
  const auto expectSound = [&](const Database::Row& row, const char* field, const Database::Text& group) {
    expect(!group || audio.HasGroup(*group), row, field, fmt::format("group \"{}\" in Audio.json", group.value_or("")));
  };

  Database::Projectile::ForEachEntity(
      [&](const auto& row) { expectAsset(sheet, row, "address", "Projectiles", row.address()); });
  Database::Drop::ForEachEntity([&](const auto& row) { expectAsset(sheet, row, "address", "Pickups", row.address()); });
  Database::Effect::ForEachEntity([&](const auto& row) {
    if (row.simple() && !row.loop()) {
      expectAsset(std::type_identity<SpriteClip>(), row, "address", "Effects/Simple", row.address());
    } else {
      expectAsset(sheet, row, "address", "Effects", row.address());
    }
  });
  Database::Skill::ForEachEntity([&](const auto& row) {
    if (row.icon()) expectAsset(std::type_identity<Sprite>(), row, "icon", "Icons/Skills", row.icon());
    expectSound(row, "sound", row.sound());
  });
  Database::Unit::ForEachEntity([&](const auto& row) {
    for (const Database::sounds* sound : row.sounds().value_or(std::vector<Database::sounds*>()))
      expectSound(row, "sounds", sound->groupName());
  });
  Database::Level::ForEachEntity([&](const auto& row) {
    const auto map = Assets::tryLoad<Template>("Maps/" + row.map().value_or(""));
    const std::string start = fmt::format("Grid/misc/{} (TRS)", row.origin().value_or(""));
    expect(map != nullptr, row, "map", "map of this name");
    if (map) expect(map->GetOriginal().Find(start) != nullptr, row, "origin", "such start on the map");
  });
  for (const std::string& mistake : mistakes) {
    fmt::print("{}\n", mistake);
    ADD_FAILURE();
  }
}

}  // namespace
}  // namespace Engine
