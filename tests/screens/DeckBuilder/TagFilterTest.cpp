#include "screens/DeckBuilder/TagFilter.h"

#include <gtest/gtest.h>

#include "database/Database.h"

namespace Screens {
namespace {

TEST(TagFilterTest, CardsPassThatHaveAllTags) {
  Database::Load("content/Database");
  std::vector<RowId> all;
  Database::Skill::ForEachEntity([&](Database::Skill& skill) { all.push_back(skill.GetId()); });
  TagFilterCache cards(all);
  EXPECT_EQ(TagFilterCache::GetTags().size(), 17u);
  EXPECT_EQ(&cards.GetData(SkillType::None), &all);

  for (const SkillType key : {SkillType::Fire, SkillType::Fire | SkillType::Aoe, SkillType::Shot | SkillType::Fire,
                              SkillType::Shot | SkillType::Fire | SkillType::Aoe, SkillType::Money | SkillType::Ice}) {
    std::vector<RowId> passing = all;
    std::erase_if(passing, [&](const RowId& id) { return !has(Database::Skill::GetEntity(id)->tags().Get(), key); });
    EXPECT_EQ(cards.GetData(key), passing);
  }
}

}  // namespace
}  // namespace Screens
