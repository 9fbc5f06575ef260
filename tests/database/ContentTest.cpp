#include <fstream>

#include <gtest/gtest.h>

#include "database/Database.h"
#include "database/Mechanics.h"

namespace Database {
namespace {

// Whether content can do all that the program can, and people can learn how. What is wrong with content itself is found
// by app/check.
TEST(Mechanics, AreKnownShownAndDescribed) {
  Load("content/Database");
  InitUnmanagedParameters();
  std::ifstream file("content/Mechanics.md");
  const std::string page(std::istreambuf_iterator<char>(file), {});
  EXPECT_TRUE(page == describeMechanics()) << "content/Mechanics.md is old: run tools/check-content";

  for (const auto& [name, mechanic] : Engine::enumMembers<Mechanic>)
    EXPECT_TRUE(mechanic == Mechanic::None || mechanics().contains(mechanic))
        << name << " says nothing in Mechanics.cpp";
  for (const auto& [mechanic, info] : mechanics()) {
    const auto uses = [kind = mechanic](auto& row) { return row.mechanic().Get() == kind; };
    EXPECT_TRUE(Skill::FindEntity(uses) || Upgrade::FindEntity(uses))
        << "no row shows what " << Core::ToString(mechanic) << " can do";
    for (const ParameterKey& key : info.keys) {
      const bool counts = key.kind < ParameterKey::Bool || key.kind == ParameterKey::Float2;
      EXPECT_TRUE(!counts || page.find(fmt::format("\n| `{}` | ", key.name)) != page.npos)
          << key.name << " has no unit";
    }
  }
}

}  // namespace
}  // namespace Database
