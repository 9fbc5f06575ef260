#include <fstream>

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "core/TextFormat.h"
#include "database/ContentCheck.h"
#include "database/Mechanics.h"

namespace Database {
namespace {

// The content that the program ships with.
TEST(Content, HasNoMistakes) {
  for (const auto& [name, mechanic] : Engine::enumMembers<Mechanic>)
    if (mechanic != Mechanic::None && !mechanics().contains(mechanic))
      ADD_FAILURE() << "src/database/Mechanics.cpp: " << name << ": says nothing of its parameters";
  for (const auto& mistake : Load("content/Database")) ADD_FAILURE() << mistake.ToText();
  if (HasFailure()) return;  // much of what follows would come from these
  InitUnmanagedParameters();
  for (const auto& mistake : CheckContent()) ADD_FAILURE() << mistake.ToText();

  std::ifstream file("content/Data/Languages/en-US.json");
  const auto texts = nlohmann::json::parse(file);
  const auto expectText = [&](const std::string& key) {
    if (!texts.contains(key)) ADD_FAILURE() << "en-US.json: " << key << ": is missing";
  };
  const auto expectTexts = [&](std::string_view what, const Text& name) {
    for (const auto* kind : {"Name", "Description"})
      if (name) expectText(fmt::format("{}.{}.{}", what, kind, *name));
  };
  Skill::ForEachEntity([&](Skill& row) {
    expectTexts("Skills", row.locName());
    const std::string key = "Skills.Description." + row.locName().value_or("");
    if (!texts.contains(key)) return;
    const std::string shown =
        Core::TextFormat(texts[key].get<std::string>()).Format(row.GetCombinedLocalizationParameters(), nullptr);
    if (shown.find('{') != shown.npos)
      ADD_FAILURE() << "en-US.json: " << key << ": \"" << shown << "\" has an unknown number";
  });
  Upgrade::ForEachEntity([&](Upgrade& row) {
    expectTexts("Upgrades", row.locName());
    if (row.level() > 1) expectText("Upgrades.Current." + row.locName().value_or(""));
  });
  for (const auto& [mechanic, info] : mechanics()) {
    const auto uses = [kind = mechanic](auto& row) { return row.mechanic().Get() == kind; };
    if (!Skill::FindEntity(uses) && !Upgrade::FindEntity(uses))
      ADD_FAILURE() << "Skill.json: no row shows what " << Core::ToString(mechanic) << " can do";
  }
  PlayerParameters::ForEachEntity([&](PlayerParameters& row) { expectTexts("Characters", row.name()); });
  Level::ForEachEntity([&](Level& row) {
    expectTexts("Maps", row.name());
    if (row.bossName()) expectText(*row.bossName());
  });
}

// tools/check-content writes the page anew.
TEST(Content, MechanicsAreDescribedAsTheyAre) {
  if (std::getenv("QUIB_WRITE_PAGES")) std::ofstream("content/Mechanics.md") << describeMechanics();
  std::ifstream page("content/Mechanics.md");
  const std::string text(std::istreambuf_iterator<char>(page), {});
  EXPECT_TRUE(text == describeMechanics()) << "content/Mechanics.md is old: run tools/check-content";
}

}  // namespace
}  // namespace Database
