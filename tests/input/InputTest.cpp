#include <gtest/gtest.h>

#include "engine/device/Controls.h"
#include "input/devices/Actions.h"
#include "input/devices/InputActionExtensions.h"
#include "input/devices/ResolutionSystem.h"
#include "worlds/Screens.h"

namespace {

using namespace Data::Messages;
namespace Ids = Global::InputActionIds;

TEST(Input, TellsTheInputWorldWhatButtonsMean) {
  Norvec::World input;
  input.Set(Data::Components::Input::GameTime{});
  std::string told;
  const auto pressed =
      input.Subscribe<ActionPressedMessage>([&](const auto& message) { told += fmt::format("down {}, ", message.id); });
  const auto released =
      input.Subscribe<ActionReleasedMessage>([&](const auto& message) { told += fmt::format("up {}, ", message.id); });
  const auto commanded = input.Subscribe<CommandMessage>(
      [&](const auto& message) { told += fmt::format("{}, ", Engine::enumName(message.command)); });
  const auto navigated = input.Subscribe<NavigateMessage>([&](const auto& message) {
    told += fmt::format("{} {} {}, ", Engine::enumName(message.direction), Engine::enumName(message.zone),
                        message.actionId);
  });
  const std::pair<int, const char*> cases[] = {{Ids::Interact, "down 24, up 24, "},
                                               {Ids::Escape, "down 10, up 10, Escape, "},
                                               {Ids::GameMenu, "GameMenu, "},
                                               {Ids::NavigateRightZone1, "Right Zone1 15, down 15, "},
                                               {Ids::NavigateLeftZone3, "Left Zone3 37, down 37, "},
                                               {Ids::PauseOrResume, ""}};
  for (const auto& [action, expected] : cases) {
    told.clear();
    InputRouting::press(input, action);
    InputRouting::release(input, action);
    EXPECT_EQ(told, expected);
  }
}

TEST(Input, CountsAllActionsButSome) {
  using namespace InputRouting::InputActionExtensions;
  const std::vector<int32_t> kept = GetAllActionId(navigationZone1, navigationZone3);
  const std::set<int32_t> others(kept.begin(), kept.end());
  EXPECT_EQ(others.size(), 38u);
  EXPECT_EQ(kept.size(), 38u);
  EXPECT_TRUE(others.contains(Ids::NavigateUpZone2));
  EXPECT_FALSE(others.contains(Ids::NavigateUpZone1) || others.contains(Ids::NavigateRightZone3));
}

TEST(Input, NamesKeysAsTheyAreWritten) {
  using Engine::Key;
  Engine::Loop loop{Engine::Loop::Pace::Driven};
  Engine::Controls controls(loop);
  controls.GetMaps() = {{"Pad", {{Key::PadA, Ids::Interact, 1}}},
                        {"Keys", {{Key::Digit2, Ids::Interact, 1}, {Key::S, Ids::MoveVertical, -1}}}};
  EXPECT_EQ(InputRouting::keyOf(Ids::Interact), "2");
  EXPECT_EQ(InputRouting::keyOf(Ids::MoveVertical, -1), "S");
  EXPECT_EQ(InputRouting::keyOf(Ids::MoveVertical), "");
}

TEST(Input, MeasuresTheScreenInTheGamesPixels) {
  using Systems::Input::ResolutionSystem;
  struct Case {
    glm::ivec2 screen;
    int scale;
    glm::ivec2 pixels;
    float half;
  };
  for (const Case& expected : {Case{{1920, 1080}, 3, {640, 360}, 180}, Case{{2560, 1080}, 3, {853, 360}, 180},
                               Case{{1280, 800}, 2, {640, 400}, 200}, Case{{1680, 1050}, 2, {840, 525}, 262.5f},
                               Case{{500, 300}, 1, {500, 300}, 150}}) {
    const auto window = ResolutionSystem::Measure(expected.screen);
    EXPECT_EQ(window.uiScale, expected.scale);
    EXPECT_EQ(glm::ivec2(window.pixelWidth, window.pixelHeight), expected.pixels);
    EXPECT_FLOAT_EQ(window.orthoSize, expected.half);
  }
}

}  // namespace
