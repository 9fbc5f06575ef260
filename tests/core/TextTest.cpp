#include <gtest/gtest.h>

#include "core/TextUtils.h"

namespace Core {
namespace {

struct Table final : ILocalizationProviderBase {
  std::map<std::string, std::string, std::less<>> texts;
  const std::string* TryGet(std::string_view key) const override {
    const auto found = texts.find(key);
    return found == texts.end() ? nullptr : &found->second;
  }
};

class Texts : public testing::Test {
 protected:
  void SetUp() override { TextUtils::Initialize(table); }
  void TearDown() override {
    TextUtils::Initialize(nullptr);
    Culture::SetCurrent("en-US");
  }
  std::shared_ptr<Table> table = std::make_shared<Table>();
  TextVariables variables{{"count", 3},
                          {"chance", 0.256f},
                          {"coins", 1234567},
                          {"last", true},
                          {"name", "Slime"},
                          {"costs", std::vector<int32_t>{5, 8}},
                          {"tag", TextUtils::LocalizedTag(Global::SkillType::Fire)}};
};

TEST_F(Texts, FillInVariables) {
  table->texts = {{"Tags.Name.Fire", "Fire"}, {"Names.Any", "Somebody"}};
  const std::pair<const char*, const char*> cases[] = {
      {"{name}: {count}", "Slime: 3"},
      {"{chance:P0} {chance:F1} {coins:N0} {count:D2}", "26% 0.3 1,234,567 03"},
      {"{costs} {costs.1} {costs.2}", "5, 8 8 {costs.2}"},
      {"{count:plural:one card|{} cards}", "3 cards"},
      {"{count:one|many} {last:yes|no} {last:cond:last}", "many yes last"},
      {"{tag} and {:loc(lower):Tags.Name.Fire}", "Fire and fire"},
      {"{name:loc:Names.{}|Names.Any}", "Somebody"},
      {"{unknown} {name:P0} {name", "{unknown} {name:P0} {name"},
      {"} {{", "} {"},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(TextUtils::HandleText(text, &variables), wanted) << text;
  variables["loop"] = "{loop}{loop}";
  EXPECT_EQ(TextUtils::HandleText("{loop}", &variables).size(), 6u * 16);
}

TEST_F(Texts, ComeFromTheLanguageTable) {
  table->texts = {{"Hello", "Hello {name}"}};
  EXPECT_EQ(TextUtils::HandleKey("Hello", &variables, "<", ">"), "<Hello Slime>");
  EXPECT_EQ(TextUtils::HandleKey("Bye", &variables, "<", ">"), "<color=#ff0000>Missing: Bye</color>");
}

TEST_F(Texts, FollowTheLanguage) {
  Culture::SetCurrent("ru-RU");
  std::string forms;
  for (const int count : {1, 2, 5, 11, 12, 21, 22, 111}) {
    variables["count"] = count;
    forms += TextUtils::HandleText("{count:plural:a|b|c}", &variables);
  }
  EXPECT_EQ(forms,
            "abccca"
            "bc");
  EXPECT_EQ(TextUtils::HandleText("{chance} {coins:N0}", &variables), "0,256 1\u00a0234\u00a0567");
  Culture::SetCurrent("fr-FR");
  variables["count"] = 0;
  EXPECT_EQ(TextUtils::HandleText("{count:plural:a|b}", &variables), "a");
  EXPECT_EQ(LanguageNameToLocale("koreana"), "ko-KR");
  EXPECT_EQ(LanguageNameToLocale("klingon"), "en-US");
}

TEST_F(Texts, PadNumbers) {
  EXPECT_EQ(TextUtils::LeftPad("7", 2), "07");
  EXPECT_EQ(TextUtils::LeftPad("123", 2), "123");
  setPaletteColor(Global::ColorEntry::HP, {1, 0.5f, 0, 1});
  EXPECT_EQ(TextUtils::LeftPad("7", 4, Global::ColorEntry::HP), "<color=#FF8000>000</color>7");
}

TEST(EnumUtils, ReadsAndWalksMembers) {
  using Global::SkillType;
  using Global::TutorialKind;
  EXPECT_EQ(ToEnum<SkillType>(" Ice | fire |x|4", '|'), SkillType::Ice | SkillType::Targeted);
  EXPECT_EQ(ToEnum<SkillType>("ice", '|', true), SkillType::Ice);
  EXPECT_EQ(ToEnum<SkillType>("Any"), SkillType::Any);
  EXPECT_EQ(ToString(SkillType::Ice | SkillType::Shot), "Shot, Ice");
  EXPECT_EQ(ToString(SkillType::None), "None");
  EXPECT_EQ(ToArray(Global::DamageType::Physical | Global::DamageType::Heal),
            (std::vector{Global::DamageType::Physical, Global::DamageType::Heal}));
  EXPECT_EQ(FloorEnum<TutorialKind>(150), TutorialKind::Fighting);
  EXPECT_THROW(FloorEnum<TutorialKind>(-1), Engine::OutOfRangeError);
  EXPECT_EQ(NextEnum<TutorialKind>(100), TutorialKind::LevelUp);
  EXPECT_THROW(NextEnum<TutorialKind>(600), Engine::OutOfRangeError);
}

}  // namespace
}  // namespace Core
