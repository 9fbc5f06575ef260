#include "input/routing/UIContext.h"

#include <fstream>

#include <gmock/gmock.h>

#include "data/Input.h"
#include "data/Messages.h"
#include "engine/Log.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Content.h"
#include "engine/scene/Template.h"
#include "input/devices/DeviceComponents.h"
#include "worlds/WorldManager.h"

namespace InputRouting {
namespace {

std::string told;
std::function<bool(const std::string& what)> act;  // true claims

bool tell(const std::string& what) {
  told += what + " ";
  return act && act(what);
}

class Listener final : public AContextableComponent, public IComponent<InputData, PressData, SourceChangedData> {
 public:
  bool On(InputData&) override { return tell(GetObject().name); }
  bool On(PressData&) override { return tell(GetObject().name + "!"); }
  bool On(SourceChangedData& change) override {
    return tell(fmt::format("{}:{}", GetObject().name, Engine::enumName(change.device)));
  }
  void OnEnterContext() override { tell("+" + GetObject().name); }
  void OnExitContext() override { tell("-" + GetObject().name); }
  bool OnBecameActive() override { return tell("*" + GetObject().name); }
  bool OnBecameInactive() override { return tell("/" + GetObject().name); }
  bool OnReselected() override { return tell("**" + GetObject().name); }
  EDITOR(Listener, AContextableComponent)
};

class HierarchyListener final : public AContextableComponent, public IDataRouter<HierarchyChangedData> {
 public:
  void On(Handleable<HierarchyChangedData>& routed) override {
    tell((routed.data.state == HierarchyChangedData::Added ? "joined:" : "left:") + routed.data.registree->name);
  }
  EDITOR(HierarchyListener, AContextableComponent)
};

struct InputBuilder final : Managers::WorldManager {
  InputBuilder() : WorldManager(Global::Worlds::INPUT) {
    Create();
    Construct();
  }
  void ConstructSingletons() override { GetWorld()->Set(Data::Components::InputSourceComponent{Device::Touch}); }
};

struct UIContextTest : testing::Test {
  UIContextTest() {
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file("content/Layers.json", folder / "Layers.json",
                               std::filesystem::copy_options::overwrite_existing);
    Engine::Content::setRoot(folder);
  }
  ~UIContextTest() override {
    act = nullptr;
    Engine::Content::setRoot("content");
    Engine::Assets::forget();
  }

  // A screen with two elements and two panels with elements of their own; it joins at once.
  void Open(std::string_view more = "") {
    Write(R"({ "name": "screen", "UIContext": { "_default": "@a" }, "children": [
      { "name": "a", "Listener": {} },
      { "name": "b", "Listener": {}, "Listener#2": {} },
      { "name": "left", "UIContext": { "_default": "@left/c" }, "children": [
        { "name": "c", "Listener": {} }, { "name": "d", "Listener": {} }] },
      { "name": "right", "UIContext": { "_default": "@right/e" }, "children": [{ "name": "e", "Listener": {} }] })" +
          std::string(more) + "]}");
    Step();
    told.clear();
  }
  void Write(const std::string& text) {
    std::ofstream(folder / "Screen.json") << text;
    Engine::Assets::forget();
    screen = &Engine::Instantiate(Engine::Assets::load<Engine::Template>("Screen")->GetOriginal());
  }
  void Step() {
    loop.Step();
    loop.Step();
  }
  SceneObject& At(std::string_view path) const { return screen->Find(path); }
  UIContext& Context(std::string_view path = "") const {
    return (path.empty() ? *screen : At(path)).GetComponent<UIContext>();
  }
  // What everybody said since the last time.
  static std::string Told() { return std::exchange(told, {}); }
  std::string Press() {
    told.clear();
    Context("left").PublishUp(InputData{24, InputData::Pressed});
    return Told();
  }

  const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "contexts";
  Engine::Loop loop{Engine::Loop::Pace::Driven};
  Ref<SceneObject> screen;
};

TEST_F(UIContextTest, TellsTheSelectedFirstAndThenTheOthersInOrder) {
  Open();
  EXPECT_EQ(Press(), "a b b c d e ");
  Context().SetCurrent(&At("left/d"));
  EXPECT_EQ(Press(), "d c a b b e ");
  act = [](const std::string& what) { return what == "b"; };
  EXPECT_EQ(Press(), "d c a b b ") << "both of an object hear of it, nobody after them";
  EXPECT_TRUE(Context("right").PublishUp(InputData{24, InputData::Released}));
  Told();
  EXPECT_FALSE(Context("left").PublishDown(PressData{InputData::Pressed}));
  EXPECT_EQ(Told(), "d! c! ");
}

TEST_F(UIContextTest, MovesTheSelectionAndWhatLiesOnTheWay) {
  Open();
  Context().SetCurrent(&At("left/d"));
  EXPECT_EQ(Told(), "+c +d *d /c /a ");
  EXPECT_EQ(Context().GetCurrent(), &At("left"));
  EXPECT_EQ(Context("left").GetCurrent(), &At("left/d"));
  Context().SetCurrent(&At("left/d"));
  EXPECT_EQ(Told(), "**d ");
  Context().SetCurrent(&At("right/e"));
  EXPECT_EQ(Told(), "-c -d +e **e ") << "both panels remember their element";
  EXPECT_FALSE(Context("left").IsContextActive());
  act = [](const std::string& what) { return what == "*c"; };
  Context().SetCurrent(&At("left/c"));
  EXPECT_EQ(Told(), "+c +d -e *c ") << "who claims the news keeps it from the rest";
}

TEST_F(UIContextTest, APadSelectsInAPanelWithoutGoingThere) {
  Open();
  Context().PublishDown(SourceChangedData{Device::PS});
  Told();
  Context("left").SetCurrent(&At("left/d"));
  EXPECT_EQ(Told(), "*d /c ");
  EXPECT_EQ(Context().GetCurrent(), &At("a"));
  Context("left").SetCurrent(&At("left/c"), true);
  EXPECT_EQ(Context().GetCurrent(), &At("left"));
}

TEST_F(UIContextTest, ScreensOpenAtTheirDefault) {
  Open();
  Context().SetCurrent(&At("right/e"));
  Context().PublishUp(ScreenActivationData{ScreenActivation::AfterActivation});
  EXPECT_EQ(Context().GetCurrent(), &At("a"));
  EXPECT_TRUE(Context("right").IsScreenActive());
  Context().SetCurrent(&At("b"));
  Context().PublishUp(ScreenActivationData{ScreenActivation::Blocked});
  EXPECT_FALSE(Context("right").IsScreenActive());
  Context("right").SetCurrentForced(&At("right/e"));
  Context().PublishUp(ScreenActivationData{ScreenActivation::Unblocked});
  EXPECT_EQ(Context().GetCurrent(), &At("b"));
  Context("right").SetCurrentForced(&At("right/e"));
  EXPECT_EQ(Context().GetCurrent(), &At("right"));
}

TEST_F(UIContextTest, MembersComeAndGoAtAnyTime) {
  Open(R"(, { "name": "watcher", "HierarchyListener": {} })");
  Context().PublishUp(ScreenActivationData{ScreenActivation::AfterActivation});
  Context().PublishUp(SourceChangedData{Device::XBOX});
  Told();
  SceneObject& late = Engine::CreateObject("late", &At("left"));
  late.AddComponent<Listener>();
  Engine::CreateObject("gone", &At("left")).AddComponent<Listener>();
  Engine::Destroy(At("left/gone"));
  EXPECT_EQ(Told(), "") << "not yet a member";
  Step();
  EXPECT_EQ(Told(), "joined:late ");
  Engine::CreateObject("panel", screen.Get()).AddComponent<UIContext>();
  Step();
  EXPECT_TRUE(Context("panel").IsScreenActive());
  EXPECT_EQ(Context("panel").GetDevice(), Device::XBOX);
  Engine::Destroy(late);
  EXPECT_EQ(Told(), "joined:panel left:late ");
  Engine::Component& second = At("a").AddComponent<Listener>();
  EXPECT_EQ(Told(), "+a *a ") << "it hears at once how things stand";
  Engine::Destroy(second);

  // Who is told may destroy others and move the selection.
  act = [this](const std::string& what) {
    if (what == "a") {
      Engine::Destroy(At("b"));
      Context().SetCurrent(&At("right/e"));
    }
    return false;
  };
  EXPECT_EQ(Press(), "a left:b +e **e /a c d e ");
  Engine::Destroy(*screen);
  EXPECT_EQ(Told(), "");
}

TEST_F(UIContextTest, NamesADefaultOfAnotherContext) {
  const Engine::LogCapture log;
  Write(R"({ "name": "screen", "UIContext": { "_default": "@panel/a" }, "children": [
    { "name": "panel", "UIContext": {}, "children": [{ "name": "a", "Listener": {} }] }] })");
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_THAT(log.lines[0].text, testing::HasSubstr("[screen]: foreign context(a) is set as default"));
}

TEST_F(UIContextTest, FollowsTheDevice) {
  InputBuilder input;
  Open(R"(, { "name": "hints", "SetActiveOnDevice": {
      "_active": [{ "device": "AnyGamepad", "go": "@hints/pad" }],
      "_inactive": [{ "device": "AnyGamepad", "go": "@hints/keys" }] },
    "children": [{ "name": "pad" }, { "name": "keys" }] },
    { "name": "reset", "ResetSelectionOnSwitch": { "_resetForDevice": "AnyGamepad" } })");
  const auto change = [&](Device device) {
    input.Get<Data::Components::InputSourceComponent>().device = device;
    input.GetWorld()->Publish(Data::Messages::InputSourceChangedMessage{device});
    Context().PublishUp(SourceChangedData{device});
  };
  EXPECT_EQ(Context("left").GetDevice(), Device::Touch);
  EXPECT_FALSE(At("hints/pad").IsActive());
  EXPECT_TRUE(At("hints/keys").IsActive());

  Context().SetCurrent(&At("b"));
  At("hints").SetActive(false);
  change(Device::KeyboardMouse);
  EXPECT_EQ(Context().GetCurrent(), &At("b"));
  change(Device::PS5);
  EXPECT_EQ(Context().GetCurrent(), &At("a"));
  EXPECT_TRUE(At("hints/pad").IsActive());
  EXPECT_FALSE(At("hints/keys").IsActive());
}

}  // namespace
}  // namespace InputRouting
