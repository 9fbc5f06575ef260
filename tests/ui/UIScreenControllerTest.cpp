#include "ui/screens/UIScreenController.h"

#include <gmock/gmock.h>

#include "../engine/TestContent.h"
#include "data/Tooltips.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/loop/Clock.h"
#include "worlds/WorldManager.h"

namespace UI {
namespace {

using namespace Data::Messages;

class PlainScreen final : public UIScreen {
 public:
  inline static std::function<void()> meanwhile;  // happens while each is made

  bool CanExecute(Command command) override { return command != Command::Back || !_refusesBack; }

 protected:
  void Setup() override {
    UIScreen::Setup();
    if (meanwhile) meanwhile();
  }

 private:
  bool _refusesBack = false;
  EDITOR(PlainScreen, UIScreen, _refusesBack)
};

struct InputBuilder final : Managers::WorldManager {
  InputBuilder() : WorldManager(Global::Worlds::INPUT) {
    Create();
    Construct();
  }
  void ConstructSingletons() override {}
};

struct ScreensTest : Engine::TestContent {
  ScreensTest() {
    for (const char* name : {"MainMenu", "GameMenu", "Settings", "CharacterChoice", "MapChoice"}) Add(name);
    Add("Shop", R"("closeButton": "@panel/close")");
    Add("Leaderboard", R"("_refusesBack": true)");
    Hear<PauseMessage>("pause");
    Hear<ResumeMessage>("resume");
    Hear<AfterScreenActivatedMessage>("there");
    Hear<AfterScreenShownMessage>("seen");
    Hear<BeforeScreenHiddenMessage>("unseen");
    Hear<BeforeScreenDeactivatedMessage>("away");
    Hear<ActiveScreenMessage>("top");
    Hear<LockUIContextMessage>("lock");
    Hear<UnlockUIContextMessage>("unlock");
    Begin();
  }

  // With all screens that have been written.
  void Begin() {
    if (screens) Engine::Destroy(screens->GetObject());
    screens = &Engine::CreateObject("screens").AddComponent<UIScreenController>();
    screens->Begin();
    loop.Step();
  }

  void Add(const std::string& name, const std::string& fields = "") {
    Write(
        "UI/Screens/" + name + ".json",
        R"({ "Canvas": {}, "PlainScreen": { "identity": ")" + name + "\"" + (fields.empty() ? "" : ", " + fields) +
            R"( }, "children": [{ "name": "panel", "CanvasGroup": {}, "Image": { "colour": "#000000b0" }, "children": [
                { "name": "close", "CButton": { "clicked": "@root Back" } },
                { "name": "off", "CButton": { "clicked": "@root ScreenOff" } },
                { "name": "other off", "CButton": { "clicked": "@root ScreenOff MainMenu" } }] }] })");
  }
  template <class M>
  void Hear(const char* word) {
    subscriptions.push_back(input.GetWorld()->Subscribe<M>([this, word](const M& message) {
      told += word;
      if constexpr (requires { message.screen; }) told += fmt::format(":{}", Engine::enumName(message.screen));
      if constexpr (requires { message.identity; }) told += fmt::format(":{}", Engine::enumName(message.identity));
      told += " ";
    }));
  }
  ScreenType Go(Command command) {
    input.GetWorld()->Publish(CommandMessage{command});
    return screens->GetCurrentScreen();
  }
  ScreenType BackTo(ScreenType screen) {
    input.GetWorld()->Publish(BackCommandMessage{screen});
    return screens->GetCurrentScreen();
  }
  std::string Told() { return std::exchange(told, {}); }
  bool IsSeen(ScreenType screen) const {
    const SceneObject& panel = screens->GetView(screen)->GetObject().GetChild(0);
    return panel.IsActive() && panel.transform.GetPosition().x > -1000;
  }

  InputBuilder input;
  std::vector<Norvec::Subscription> subscriptions;
  std::string told;
  Ref<UIScreenController> screens;
};

TEST_F(ScreensTest, OnlyTheirOwnMistakesEndTheStart) {
  const Engine::LogCapture log;
  const auto fail = [] { Engine::Log::error("no room"); };
  PlainScreen::meanwhile = [fail] { std::thread(fail).join(); };  // a file that is saved
  Begin();
  EXPECT_FALSE(log.lines.empty());
  PlainScreen::meanwhile = fail;
  EXPECT_THROW(Begin(), Engine::ContentError);
  PlainScreen::meanwhile = nullptr;
  Add("EndGame");
  EXPECT_THROW(Begin(), Engine::ContentError) << "no way leads back from there";
}

TEST_F(ScreensTest, TheFirstOneStopsTheGameAndTheLastOneLetsItGoOn) {
  EXPECT_EQ(Go(Command::Back), ScreenType::None);
  EXPECT_EQ(Go(Command::Escape), ScreenType::GameMenu);
  EXPECT_EQ(Told(), "pause there:GameMenu seen:GameMenu top:GameMenu unlock:GameMenu ");
  EXPECT_EQ(Engine::Clock::timeScale(), 0);

  EXPECT_EQ(Go(Command::Settings), ScreenType::Settings);
  EXPECT_EQ(Told(), "lock:GameMenu unseen:GameMenu there:Settings seen:Settings top:Settings unlock:Settings ");
  EXPECT_FALSE(IsSeen(ScreenType::GameMenu));
  EXPECT_EQ(Go(Command::Escape), ScreenType::GameMenu);
  EXPECT_EQ(Told(), "lock:Settings unseen:Settings away:Settings seen:GameMenu top:GameMenu unlock:GameMenu ");
  EXPECT_TRUE(IsSeen(ScreenType::GameMenu));

  EXPECT_EQ(Go(Command::Back), ScreenType::None);
  EXPECT_EQ(Told(), "lock:GameMenu unseen:GameMenu away:GameMenu resume top:None ");
  EXPECT_EQ(Engine::Clock::timeScale(), 1);
}

TEST_F(ScreensTest, TheGameStaysAsDarkFromOneToTheNext) {
  const auto darkness = [&] {
    const SceneObject& panel = screens->GetView(screens->GetCurrentScreen())->GetObject().GetChild(0);
    return panel.GetComponent<Engine::Image>().colour.a * panel.GetComponent<Engine::CanvasGroup>().alpha;
  };
  Go(Command::GameMenu);
  loop.Step(1);
  const float dark = darkness();
  for (const Command next : {Command::Settings, Command::Back, Command::MainMenu}) {
    Go(next);
    EXPECT_NEAR(darkness(), dark, 0.01) << Engine::enumName(next);
    loop.Step(1);
  }
  Go(Command::Back);
  loop.Step();  // now the game is seen
  Go(Command::GameMenu);
  EXPECT_LT(darkness(), 0.5f * dark);
}

TEST_F(ScreensTest, ButtonsCloseTheirOwnScreenOrAnother) {
  Go(Command::MainMenu);
  Go(Command::CharacterChoice);
  const SceneObject& panel = screens->GetView(ScreenType::CharacterChoice)->GetObject().GetChild(0);
  Told();
  panel.Find("other off").GetComponent<CButton>().clicked();
  EXPECT_THAT(Told(), testing::HasSubstr("away:MainMenu"));
  EXPECT_TRUE(IsSeen(ScreenType::CharacterChoice));
  panel.Find("off").GetComponent<CButton>().clicked();
  EXPECT_THAT(Told(), testing::HasSubstr("away:CharacterChoice"));
}

TEST_F(ScreensTest, SeveralCloseAtOnce) {
  const auto open = [&] {
    Go(Command::MainMenu);
    Go(Command::CharacterChoice);
    return Go(Command::MapChoice);
  };
  open();
  EXPECT_EQ(BackTo(ScreenType::Settings), ScreenType::MapChoice) << "it isn't open";
  EXPECT_EQ(BackTo(ScreenType::MainMenu), ScreenType::MainMenu);
  BackTo(ScreenType::None);
  open();
  screens->Off(ScreenType::CharacterChoice);
  EXPECT_EQ(Go(Command::Back), ScreenType::MainMenu) << "the one between was closed";
  BackTo(ScreenType::None);
  open();
  Told();
  EXPECT_EQ(BackTo(ScreenType::None), ScreenType::None);
  const std::string all = Told();
  EXPECT_EQ(all.find("resume"), all.rfind("resume"));

  open();
  Go(Command::Leaderboard);
  EXPECT_EQ(BackTo(ScreenType::None), ScreenType::Leaderboard) << "it refuses";
}

TEST_F(ScreensTest, ADependentScreenIsExplainedWhileItIsNavigated) {
  Write("UI/Screens/DeckBuilder.json", R"({ "Canvas": {}, "PlainScreen": { "identity": "DeckBuilder" },
    "UIScreenInput": { "_dependentScreenType": "Rewards" }, "children": [{}] })");
  Write("UI/Screens/Rewards.json", R"({ "Canvas": {}, "PlainScreen": { "identity": "Rewards" },
    "UIScreenInput": { "_navigationGroup": "@self" },
    "RootNavigationGroup": { "_default": "@panel", "_zones": "Zone2" }, "children": [{ "name": "panel", "Rect": {},
      "NavigationElement": {}, "TooltipTrigger": {}, "LocalizedTooltip": { "_key": "Some.Key" } }] })");
  Begin();
  input.GetWorld()->Set(Data::Components::InputSourceComponent{Global::Input::Device::PS5});
  bool isExplained = false;
  subscriptions.push_back(input.GetWorld()->Subscribe<ShowTooltipMessage>([&](auto&) { isExplained = true; }));
  subscriptions.push_back(input.GetWorld()->Subscribe<HideTooltipMessage>([&](auto&) { isExplained = false; }));
  for (const ScreenType type : {ScreenType::Rewards, ScreenType::DeckBuilder}) screens->On(type);
  loop.Step();
  EXPECT_FALSE(isExplained);
  for (const NavigationZone zone : {NavigationZone::Zone2, NavigationZone::Zone1, NavigationZone::Zone2}) {
    input.GetWorld()->Publish(NavigateMessage{NavigationDirection::Right, zone});
    EXPECT_EQ(isExplained, zone == NavigationZone::Zone2);
  }
}

TEST_F(ScreensTest, SkillsOfAnEarlierRunAreNotExplained) {
  Write("Fonts/Plain.json", R"({ "faces": ["Plain.bdf"] })");
  std::filesystem::copy("content/Fonts/Plain.bdf", folder / "Fonts");
  Write("UI/Screens/Tooltip.json", R"({ "Canvas": {}, "TooltipScreen": { "identity": "Tooltip", "_box": "@box",
      "_title": "@box", "_description": "@box", "_tags": "@box", "_notes": "@box" },
    "children": [{ "name": "box", "Rect": {}, "Image": {}, "Text": { "font": "Fonts/Plain" } }] })");
  Begin();
  const auto tooltip = std::make_shared<Data::Components::Visuals::PlayerSkillTooltip>();
  tooltip->eSkill = Norvec::World().CreateEntity();
  const Engine::LogCapture log;
  for (const bool isFirst : {true, false})
    input.GetWorld()->Publish(ShowTooltipMessage{.tooltip = tooltip, .firstCall = isFirst});
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_THAT(log.lines[0].text, testing::HasSubstr("Couldn't show skill tooltip from a previous game. Entity: "));
  EXPECT_FALSE(IsSeen(ScreenType::Tooltip));
}

TEST_F(ScreensTest, EscapeClicksTheWayOut) {
  Go(Command::Shop);
  EXPECT_EQ(Go(Command::Escape), ScreenType::None);

  Go(Command::Shop);
  input.GetWorld()->Publish(TutorialActivatingMessage<Global::TutorialKind>{Global::TutorialKind::ShopInterface});
  EXPECT_EQ(Go(Command::Escape), ScreenType::Shop) << "the tutorial keeps it open";
  input.GetWorld()->Publish(TutorialDeactivatedMessage{});
  EXPECT_EQ(Go(Command::Escape), ScreenType::None);
}

}  // namespace
}  // namespace UI
