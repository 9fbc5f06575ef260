#include "engine/device/Controls.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/Errors.h"
#include "engine/Log.h"

namespace Engine {
namespace {

struct ControlsTest : testing::Test {
  Loop loop{Loop::Pace::Driven};
  Controls controls{loop};
  std::vector<std::string> told;
  std::vector<Subscription> subscriptions;

  void listen(int action) {
    const auto add = [&](Event<>& event, std::string text) {
      subscriptions.push_back(event.Subscribe([this, text = std::move(text)] { told.push_back(text); }));
    };
    add(controls.Pressed(action), fmt::format("{} down", action));
    add(controls.Released(action), fmt::format("{} up", action));
    add(controls.Cancelled(action), fmt::format("{} over", action));
  }
  std::vector<std::string> step() {
    told.clear();
    loop.Step();
    return told;
  }
};
using Told = std::vector<std::string>;

TEST_F(ControlsTest, TellsPressesAndReleasesOnceAFrame) {
  listen(10);
  listen(24);
  Devices::press(Key::Escape);
  EXPECT_EQ(step(), Told{"10 down"});
  EXPECT_EQ(step(), Told{});
  Devices::press(Key::Enter);
  Devices::press(Key::Space);  // two keys of one action
  EXPECT_EQ(step(), Told{"24 down"});
  Devices::release(Key::Enter);
  Devices::release(Key::Escape);
  EXPECT_EQ(step(), Told{"10 up"});
  Devices::release(Key::Space);
  Devices::press(Key::Escape);
  Devices::release(Key::Escape);  // quicker than a frame
  EXPECT_EQ(step(), (Told{"10 down", "10 up", "24 up"}));
  EXPECT_EQ(step(), Told{});
}

TEST_F(ControlsTest, ReadsAxesFromKeysAndSticks) {
  int moves = 0;
  const Subscription moved = controls.Moved(0).Subscribe([&] { ++moves; });
  Devices::press(Key::A);
  Devices::press(Key::W);
  loop.Step();
  EXPECT_EQ(controls.GetAxes("MoveHorizontal", "MoveVertical"), glm::vec2(-1, 1));
  Devices::release(Key::A);
  Devices::release(Key::W);
  loop.Step();
  loop.Step();
  EXPECT_EQ(moves, 2);  // the second time to say that it rests

  listen(33);
  Devices::press(Key::Tab);
  Devices::set(Key::PadLeftX, -0.3f);
  Devices::release(Key::Tab);
  EXPECT_EQ(step(), Told{});
  EXPECT_FLOAT_EQ(controls.GetAxis(0), -0.3f);
  EXPECT_EQ(Devices::lastUsed(), ControllerKind::Pad);
  Devices::set(Key::PadLeftX, -0.7f);
  EXPECT_EQ(step(), Told{"33 down"});
  Devices::set(Key::PadLeftX, -0.6f);  // a hand trembles
  EXPECT_EQ(step(), Told{});
  Devices::set(Key::PadLeftX, -0.4f);
  EXPECT_EQ(step(), Told{"33 up"});
}

TEST_F(ControlsTest, LetsGoOfEverythingWithTheFocus) {
  listen(24);
  Devices::press(Key::Enter);
  Devices::touch(4, {1, 1});
  step();
  loop.SetFocused(false);
  EXPECT_EQ(step(), Told{"24 over"});
  EXPECT_TRUE(Devices::touches().empty());
  EXPECT_FALSE(Devices::isDown(Key::MouseLeft));
  Devices::touch(4, {2, 1});
  EXPECT_TRUE(Devices::touches().empty()) << "until the finger is lifted";
  Devices::endTouch(4);
  Devices::touch(4, {2, 1});
  EXPECT_EQ(Devices::touches().size(), 1u);
  loop.SetFocused(true);
  Devices::press(Key::Enter);
  EXPECT_EQ(step(), Told{"24 down"});
}

TEST_F(ControlsTest, WhatAPressMeantMayEndBeforeIt) {
  listen(31);
  listen(24);
  listen(25);
  Devices::press(Key::W);
  Devices::press(Key::Enter);
  step();
  const Subscription another = controls.Pressed(25).Subscribe([] { Devices::cancelPresses(); });
  Devices::press(Key::Backspace);
  EXPECT_EQ(step(), (Told{"25 down", "24 over", "31 over"})) << "the new one is the reason";
  Devices::release(Key::Enter);
  Devices::release(Key::Backspace);
  EXPECT_EQ(step(), Told{"25 up"});
  EXPECT_EQ(controls.GetAxis(1), 1) << "whoever walks walks on";
  Devices::press(Key::Enter);
  EXPECT_EQ(step(), Told{"24 down"});
}

TEST_F(ControlsTest, AListenersMistakeIsLoggedAndTheOthersHear) {
  const Subscription broken = controls.Pressed(10).Subscribe([] { throw Error("broken"); });
  listen(24);
  Devices::press(Key::Escape);
  Devices::press(Key::Enter);
  const LogCapture log;
  EXPECT_EQ(step(), Told{"24 down"});
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_EQ(log.lines[0].text, "broken");
}

TEST_F(ControlsTest, AKeyEndsAsWhatItBeganWhenTheLayoutChanges) {
  const auto take = [](uint32_t type, SDL_Keycode label) {
    SDL_Event event{.type = type};
    event.key.repeat = type == SDL_KEYDOWN && label == SDLK_z;
    event.key.keysym = {.scancode = SDL_SCANCODE_W, .sym = label};
    Devices::take(event);
  };
  take(SDL_KEYDOWN, SDLK_w);
  EXPECT_TRUE(Devices::isDown(Key::W));
  take(SDL_KEYDOWN, SDLK_z);
  take(SDL_KEYUP, SDLK_z);
  EXPECT_FALSE(Devices::isDown(Key::W));
  EXPECT_FALSE(Devices::isDown(Key::Z));
}

TEST_F(ControlsTest, MapsSwitchOffAndTakeOtherKeys) {
  listen(10);
  Devices::press(Key::Escape);
  loop.Step();
  told.clear();
  controls.SetMapsEnabled(false);
  EXPECT_EQ(told, Told{"10 over"});
  controls.SetMapsEnabled(true);
  EXPECT_EQ(step(), Told{}) << "it is still the same press";
  for (Controls::Map& map : controls.GetMaps())
    for (Controls::Binding& binding : map.bindings)
      if (binding.key == Key::Escape) binding.key = Key::Tab;
  EXPECT_EQ(step(), Told{});
  Devices::press(Key::Tab);
  EXPECT_EQ(step(), Told{"10 down"});
}

TEST_F(ControlsTest, TheFirstTouchActsAsTheMouse) {
  Devices::touch(7, {30, 40});
  Devices::touch(8, {1, 1});
  EXPECT_EQ(Devices::mousePosition(), glm::vec2(30, 40));
  EXPECT_TRUE(Devices::wentDown(Key::MouseLeft));
  EXPECT_EQ(Devices::touches()[0].phase, TouchPhase::Began);
  loop.Step();
  Devices::endTouch(7);
  EXPECT_EQ(Devices::touches()[0].phase, TouchPhase::Ended);
  EXPECT_TRUE(Devices::wentUp(Key::MouseLeft));
  loop.Step();
  EXPECT_EQ(Devices::touches().size(), 1u);
  EXPECT_EQ(Devices::lastUsed(), ControllerKind::Touch);
}

TEST_F(ControlsTest, TheLastUsedDeviceCounts) {
  using enum ControllerKind;
  EXPECT_EQ(Devices::lastUsed(), Keyboard);
  Devices::connect({3, PadFamily::Xbox, "One"});
  EXPECT_EQ(Devices::lastUsed(), Pad) << "before anything is used";
  Devices::moveMouse({500, 500});  // where it lies
  Devices::moveMouse({505, 500});
  EXPECT_EQ(Devices::lastUsed(), Pad) << "a mouse shakes";
  Devices::moveMouse({510, 500});
  EXPECT_EQ(Devices::lastUsed(), Mouse);
  Devices::press(Key::W);
  Devices::moveMouse({505, 500});
  EXPECT_EQ(Devices::lastUsed(), Keyboard);
  Devices::press(Key::MouseLeft);
  EXPECT_EQ(Devices::lastUsed(), Mouse);
  Devices::touch(1, {90, 90});
  Devices::moveMouse({504, 500});
  EXPECT_EQ(Devices::lastUsed(), Touch) << "it lies where it lay, wherever the finger is";
  EXPECT_EQ(Devices::mousePosition(), glm::vec2(90, 90));
}

TEST_F(ControlsTest, PadsComeAndGo) {
  std::vector<std::string> events;
  const Subscription ending = Devices::PadDisconnecting.Subscribe(
      [&](const Pad& pad) { events.push_back(pad.name + fmt::format(" goes, {} there", Devices::pads().size())); });
  Devices::connect({3, PadFamily::Xbox, "One"});
  Devices::press(Key::PadA);
  Devices::disconnect(3);
  EXPECT_EQ(events, std::vector<std::string>{"One goes, 1 there"});
  EXPECT_TRUE(Devices::pads().empty());
  EXPECT_FALSE(Devices::isDown(Key::PadA));
}

}  // namespace
}  // namespace Engine
