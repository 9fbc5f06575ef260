#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <random>

#include <nlohmann/json.hpp>

#include "core/ColorUtils.h"
#include "data/ViewSettings.h"
#include "database/Database.h"
#include "engine/Log.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Interface.h"
#include "engine/device/Controls.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Content.h"
#include "engine/scene/ContentCheck.h"
#include "engine/scene/Keyframes.h"
#include "engine/scene/Record.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/TileMap.h"
#include "engine/text/Font.h"
#include "input/routing/RoutedData.h"

namespace Engine {
namespace {

void checkMap(std::string_view address) {
  const auto map = Assets::load<Template>(address);
  for (const MapObject* object : map->GetOriginal().GetComponentsInChildren<MapObject>(true)) {
    const std::string& type = object->type;
    if (type.empty() || type == "Border" || tryFindClass(type) || Database::DropPool::GetEntity(type)) continue;
    std::vector<std::string> pools;
    Database::DropPool::ForEachEntity([&](Database::DropPool& pool) { pools.push_back(pool.name()); });
    throw ContentError(
        fmt::format("{}.tmj: there is an object of type \"{}\"; it may have none, be a Border, an Obstacle, "
                    "a SpawnPoint, or what can be picked up: {}",
                    address, type, fmt::join(pools, ", ")));
  }
}

// Whatever a control may answer to can be pressed, on a keyboard and on a pad.
void checkKeys(std::string_view address) {
  Controls controls(Loop::Get());
  for (const Controls::Map& map : controls.GetMaps()) {
    if (map.name != "Keyboard" && map.name != "Pad") continue;
    for (const auto& [name, command] : enumMembers<InputRouting::InteractionCommands>)
      if (std::ranges::find(map.bindings, static_cast<int>(command), &Controls::Binding::action) == map.bindings.end())
        throw ContentError(
            fmt::format("{}.json: no key of \"{}\" means {}, which controls wait for", address, map.name, name));
  }
}

std::vector<std::string> findMistakes(std::string_view beginning = {}) {
  const std::array folders{
      ContentFolder::Of<Template>("Templates/"),
      ContentFolder{"Maps/", checkMap},
      ContentFolder::Of<Template>("UI/"),
      ContentFolder::Of<Template>("Pools/"),
      ContentFolder::Of<Keyframes>("Keyframes/"),
      ContentFolder::Of<Font>("Fonts/"),
      ContentFolder::Of<Sound>("Sounds/"),
      ContentFolder::Of<Sound>("Music/"),
      ContentFolder::Of<Record<Data::Assets::Units::Settings>>("Settings/Units/"),
      ContentFolder::Of<Record<Data::Assets::Projectiles::Settings>>("Settings/Projectiles/"),
      ContentFolder::Of<Record<std::map<std::string, std::string>>>("Data/Languages/"),
      ContentFolder{"Settings/Palette",
                    [](std::string_view) {
                      for (const auto& entry : enumMembers<Global::ColorEntry>) Core::ColorUtils::ToColor(entry.value);
                    }},
      ContentFolder{"Scenes/", [](std::string_view address) { Scenes::check(address); }},
      ContentFolder{"Audio", [](std::string_view) { const Audio audio(Loop::Get()); }},
      ContentFolder{"Input", checkKeys},
      // Others read and check these.
      ContentFolder{"Database/", nullptr},
      ContentFolder{"Layers", nullptr},
      ContentFolder{"README", nullptr},
      ContentFolder{"Mechanics", nullptr},
  };
  return findContentMistakes(folders, beginning);
}

// tools/check-content shows what this finds.
TEST(Content, HasNoMistakes) {
  const Loop loop(Loop::Pace::Driven);
  Database::Load("content/Database");
  for (const std::string& mistake : findMistakes()) {
    fmt::print("{}\n", mistake);
    ADD_FAILURE();
  }
}

// Whatever happens to a file, reading it ends in an error or in something that can be used; never in a crash, a
// hang or a huge allocation. Runs for a minute with `ctest -C Slow`. After a crash, the file that differs from content/
// is the one to look at.
struct ContentDamage : testing::Test {
  ContentDamage() {
    std::filesystem::remove_all(folder);
    std::filesystem::copy("content", folder, std::filesystem::copy_options::recursive);
    Content::setRoot(folder);
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
      if (file.is_regular_file()) files.push_back(file.path().lexically_relative(folder).generic_string());
    std::ranges::sort(files);
    Database::Load("content/Database");
  }
  ~ContentDamage() override {
    Assets::forget();
    Content::setRoot("content");
    std::filesystem::remove_all(folder);
  }

  size_t Chance(size_t count) { return random() % count; }

  // A value somewhere in a JSON file becomes another one, or goes, or comes twice.
  void Damage(nlohmann::ordered_json& json) {
    auto* value = &json;
    while (value->is_structured() && !value->empty() && Chance(5) != 0)
      value = &*std::next(value->begin(), static_cast<ptrdiff_t>(Chance(value->size())));
    static const auto others = nlohmann::ordered_json::parse(
        R"([null, true, 0, -1, 1, 0.5, 2147483647, -2147483648, 4294967295, 1e30, 1e-30, "", "@self", "@root", "infinity",
            "Templates/Enemy", [], {}, [0, 0], [0, 0, 0], [1e30, 1e30], [[]], { "a": 1 }])");
    if (value->is_structured() && !value->empty() && Chance(2) == 0) {
      const auto child = std::next(value->begin(), static_cast<ptrdiff_t>(Chance(value->size())));
      if (value->is_array() && Chance(2) == 0) {
        value->push_back(nlohmann::ordered_json(*child));
      } else {
        value->erase(child);
      }
    } else {
      *value = others[Chance(others.size())];
    }
  }

  std::string Damaged(const std::string& file, std::string bytes) {
    if (bytes.empty()) return "x";
    if ((file.ends_with(".json") || file.ends_with(".tmj")) && Chance(8) != 0) {
      auto json = nlohmann::ordered_json::parse(bytes);
      for (size_t left = 1 + Chance(3); left > 0; --left) Damage(json);
      return json.dump();
    }
    if (Chance(4) == 0) return bytes.substr(0, Chance(bytes.size()));
    for (size_t left = 1 + Chance(8); left > 0; --left)
      bytes[Chance(2) == 0 ? Chance(bytes.size()) : Chance(std::min<size_t>(bytes.size(), 200))] =
          static_cast<char>(random());
    return bytes;
  }

  void Read(const std::string& file) {
    Assets::forget();
    if (file.starts_with("Database/")) {
      if (Database::Load(folder / "Database").empty()) Database::InitUnmanagedParameters();
      return;
    }
    const bool isRight = findMistakes(file.substr(0, file.rfind('.'))).empty();
    if (!isRight || file.find("Gallery") == file.npos) return;
    Scene& gallery = Scenes::load("Gallery");
    for (int frame = 0; frame < 3; ++frame) loop.Step();
    Scenes::unload(gallery);
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("quib-damage-{}", getpid());
  std::vector<std::string> files;
  std::mt19937 random{static_cast<uint32_t>(GTEST_FLAG_GET(random_seed))};
  Loop loop{Loop::Pace::Driven};
  Interface shown{loop};
  LogCapture log;
};

TEST_F(ContentDamage, DoesNoHarm) {
  const char* const seconds = std::getenv("QUIB_DAMAGE_SECONDS");
  if (!seconds) GTEST_SKIP() << "slow";
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(std::atoi(seconds));
  while (std::chrono::steady_clock::now() < end) {
    const std::string file = files[Chance(files.size())];
    const std::string whole = Content::readFile(file), damaged = Damaged(file, whole);
    std::ofstream(folder / file, std::ios::binary) << damaged;
    EXPECT_NO_THROW(Read(file)) << file << "\n" << damaged.substr(0, 1000);
    std::ofstream(folder / file, std::ios::binary) << whole;
    log.lines.clear();
  }
}

}  // namespace
}  // namespace Engine
