#include <fstream>

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "database/ContentCheck.h"

namespace Database {
namespace {

// The content that the program ships with.
TEST(Content, HasNoMistakes) {
  for (const auto& mistake : Load("content/Database")) ADD_FAILURE() << mistake.ToText();
  if (HasFailure()) return;  // much of what follows would come from these
  InitUnmanagedParameters();
  for (const auto& mistake : CheckContent()) ADD_FAILURE() << mistake.ToText();

  std::ifstream file("content/Data/Languages/en-US.json");
  const auto texts = nlohmann::json::parse(file);
  const auto expectTexts = [&](std::string_view what, const Text& name) {
    for (const auto* kind : {"Name", "Description"})
      if (const std::string key = fmt::format("{}.{}.{}", what, kind, name.value_or("")); name && !texts.contains(key))
        ADD_FAILURE() << "en-US.json: " << key << ": is missing";
  };
  Skill::ForEachEntity([&](Skill& row) { expectTexts("Skills", row.locName()); });
  Upgrade::ForEachEntity([&](Upgrade& row) { expectTexts("Upgrades", row.locName()); });
}

}  // namespace
}  // namespace Database
