#include "input/routing/PointerInput.h"

#include <gtest/gtest.h>

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/device/Controls.h"
#include "engine/device/Screen.h"
#include "engine/shape/Collider2D.h"

namespace InputRouting {
namespace {

using Engine::Key;
namespace Devices = Engine::Devices;

std::string told;

class Area final : public Engine::Component, public ILeftClickHandler, public IEnterHandler, public IExitHandler {
 public:
  bool IsExclusive() const override { return true; }
  void OnEnter(InputState&) override { told += "in:" + GetObject().name + " "; }
  void OnExit(InputState&) override { told += "out:" + GetObject().name + " "; }
  bool OnLeftDown(InputState&) override {
    told += "down:" + GetObject().name + " ";
    return true;
  }
  bool OnLeftClick(InputState&) override {
    told += "click:" + GetObject().name + " ";
    return true;
  }
  EDITOR(Area, Component)
};

// Two squares that overlap around (100, 100), the second one in front.
struct PointerTest : testing::Test {
  PointerTest() {
    Engine::CreateObject("pointer").AddComponent<PointerInput>();
    for (const auto& [name, x] : {std::pair("back", 80.f), {"front", 120.f}}) {
      Engine::SceneObject& object = Engine::CreateObject(name);
      object.transform.SetPosition({x, 100, name[0] == 'f' ? -1 : 0});
      object.AddComponent<Engine::BoxCollider2D>().SetSize({60, 60});
      object.AddComponent<Area>();
    }
    loop.Step();
    told.clear();
  }
  ~PointerTest() override { Devices::reset(); }

  std::string After(float x, std::optional<float> press = {}) {
    Devices::moveMouse({x, 100});
    if (press) Devices::set(Key::MouseLeft, *press);
    loop.Step();
    return std::exchange(told, {});
  }

  Engine::Loop loop{Engine::Loop::Pace::Driven};
  Engine::Interface interface { loop };
  Engine::Controls controls{loop};
};

TEST_F(PointerTest, OnlyTheUppermostIsEnteredAndPressed) {
  EXPECT_EQ(After(60), "in:back ");
  EXPECT_EQ(After(100), "out:back in:front ");
  EXPECT_EQ(After(100, 1), "down:front ");
  EXPECT_EQ(After(100, 0), "click:front ");
  EXPECT_EQ(After(60), "out:front in:back ");
  EXPECT_EQ(After(60, 1), "down:back ");
  EXPECT_EQ(After(140, 0), "out:back in:front ") << "released elsewhere";
  EXPECT_EQ(After(300), "out:front ");

  After(100, 1);
  Devices::cancelPresses();
  EXPECT_EQ(After(100, 0), "") << "it means something else now";

  Devices::press(Key::MouseLeft);  // down and up, or up and down, between two frames
  EXPECT_EQ(After(100, 0), "down:front click:front ");
  After(100, 1);
  Devices::release(Key::MouseLeft);
  EXPECT_EQ(After(100, 1), "click:front down:front ");
}

TEST_F(PointerTest, EachFingerIsAHandOfItsOwn) {
  const auto after = [this](int finger, std::optional<float> x) {
    x ? Devices::touch(finger, {*x, 100}) : Devices::endTouch(finger);
    loop.Step();
    return std::exchange(told, {});
  };
  EXPECT_EQ(after(1, 300), "");  // it walks
  EXPECT_EQ(after(2, 60), "down:back in:back ");
  EXPECT_EQ(after(2, {}), "click:back ") << "and stays there, so that one can read";
  EXPECT_EQ(after(2, 140), "out:back down:front in:front ");
  EXPECT_EQ(after(2, 112), "");
  EXPECT_EQ(after(2, {}), "") << "it was a stroke, and no tap";
  EXPECT_EQ(after(2, 140), "out:front down:front in:front ");
  Devices::cancelPresses();
  Devices::restPointers();
  EXPECT_EQ(after(2, {}), "out:front ");
  EXPECT_EQ(after(1, 60), "") << "another screen has come, and it is still the same touch";
}

TEST_F(PointerTest, AFingerPressesTheControlThatItMeansAndNothingElse) {
  Engine::Screen::setWindowed({640, 360});
  Engine::SceneObject& canvas = Engine::CreateObject("canvas");
  canvas.AddComponent<Engine::Canvas>();
  canvas.AddComponent<Engine::CanvasRaycaster>();
  const auto add = [](const char* name, Engine::SceneObject& parent, float size) -> Engine::SceneObject& {
    Engine::SceneObject& object = Engine::CreateObject(name, &parent);
    Engine::Rect::Ensure(object).SetSizeDelta({size, size});
    object.AddComponent<Engine::Image>();
    object.transform.SetPosition({400, 200, 0});
    return object;
  };
  Engine::SceneObject& panel = add("panel", canvas, 100);
  panel.AddComponent<Area>();
  add("button", panel, 50).AddComponent<Engine::Button>();
  const auto tap = [this](glm::vec2 place) {
    told.clear();
    Devices::touch(1, place);
    loop.Step();
    Devices::endFrame();
    Devices::endTouch(1);
    loop.Step();
    Devices::endFrame();
    return told.find("down:panel") != std::string::npos;
  };
  EXPECT_FALSE(tap({400, 232}));
  EXPECT_TRUE(tap({400, 245}));
}

}  // namespace
}  // namespace InputRouting
