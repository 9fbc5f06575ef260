// The deck builder as players see it.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Program.h"
#include "data/Persistence.h"
#include "screens/DeckBuilder/CardPanels.h"
#include "screens/DeckBuilder/SecretAbilities.h"

namespace App {
namespace {

using namespace Screens;
using Global::UI::Command, Global::UI::ScreenType;
using Names = std::set<std::string>;

struct DeckBuilderTest : testing::Test {
  DeckBuilderTest() { Open(); }
  void Open() {
    program.GetInput().Publish(Data::Messages::BackCommandMessage{ScreenType::None});
    for (const Command way : {Command::MainMenu, Command::DeckBuilder})
      program.GetInput().Publish(Data::Messages::CommandMessage{way});
    program.Step(0.3f);
  }

  // Those to choose from, as far as they are in sight.
  static Names Cards() {
    Names names;
    const auto* panels = Engine::Scenes::findComponent<CardPanels>();
    for (const PanelSkillCard* card : panels->GetObject().GetComponentsInChildren<PanelSkillCard>())
      names.insert(card->GetSkill()->name());
    return names;
  }
  void Press(const FilterTag& tag) {
    tag.GetComponent<UI::CButton>().OnPointerClick({});
    program.Step(0.1f);
  }

  Program program;
  Data::Components::Profile& profile = Managers::WorldManager::Get<Data::Components::Profile>(Global::Worlds::ROOT);
};

TEST_F(DeckBuilderTest, ATagLeavesItsCardsAndComingBackBringsAll) {
  constexpr size_t FIT = 20;  // into the view, whatever their qualities
  const Names all = Cards();
  const auto filters = Engine::Scenes::findComponents<FilterTag>();  // the first one stands for all cards
  ASSERT_EQ(filters.size(), 1 + TagFilterCache::GetTags().size());
  int tried = 0;
  for (size_t i = 1; i < filters.size(); ++i) {
    Names tagged;
    for (const RowId& id : profile.allSkills)
      if (const auto* row = Database::Skill::GetEntity(id); has(row->tags().Get(), TagFilterCache::GetTags()[i - 1]))
        tagged.insert(row->name());
    if (tagged.empty() || tagged.size() > FIT) continue;
    if (tried++ > 0) Press(*filters[0]);
    Press(*filters[i]);
    EXPECT_EQ(Cards(), tagged);
  }
  EXPECT_GT(tried, 3);
  Open();
  EXPECT_EQ(Cards(), all);
}

TEST_F(DeckBuilderTest, MoreCardsThanASecretNeedsAreEnough) {
  const auto looks = [] {
    Names names;
    for (const Ability* secret : Engine::Scenes::findComponents<Ability>())
      for (const Engine::Image* tag : secret->GetObject().Find("tags").GetComponentsInChildren<Engine::Image>())
        names.insert(tag->GetSprite()->name);
    return names;
  };
  profile.decks.at(0).skills.clear();
  Open();
  EXPECT_THAT(looks(), testing::Each(testing::StartsWith("unactive")));
  profile.decks.at(0).skills = profile.allSkills;
  Open();
  EXPECT_THAT(looks(), testing::Each(testing::StartsWith("activated")));
}

}  // namespace
}  // namespace App
