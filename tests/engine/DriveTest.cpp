#include "engine/device/Drive.h"

#include <csignal>
#include <fstream>

#include <SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/device/Application.h"
#include "engine/device/Devices.h"
#include "engine/draw/Display.h"
#include "engine/loop/Clock.h"

namespace Engine {
namespace {

struct DriveTest : testing::Test {
  DriveTest() { setenv("SDL_VIDEODRIVER", "offscreen", 1); }

  // Runs a script and returns what happened: "frame command words".
  std::vector<std::string> run(const char* script) {
    const std::filesystem::path file = std::filesystem::path(testing::TempDir()) / "script.txt";
    std::ofstream(file) << script;
    std::vector<std::string> events;
    Drive drive(file, testing::TempDir());
    Loop loop(Loop::Pace::Driven);
    Window window(loop, "Test", drive.GetWindowSize());
    Display display(loop, window);
    const auto note = [&](const Drive::Words& words) {
      events.push_back(fmt::format("{} {}", Clock::frame(), fmt::join(words, " ")));
    };
    drive.AddLook("see", note);
    drive.AddAct("do", note);
    drive.AddLook("where", [&](const Drive::Words&) {
      const glm::vec2 mouse = floor(Devices::mousePosition());
      events.push_back(fmt::format("{} {}", mouse.x, mouse.y));
    });
    drive.Start(loop, display);
    const Subscription keys = loop.Update.Subscribe([&] {
      for (const Key key : {Key::D, Key::MouseLeft})
        if (Devices::isDown(key)) events.push_back(fmt::format("{} {} is down", Clock::frame(), enumName(key)));
    });
    loop.Run();
    Devices::reset();
    failed = drive.HasFailed();
    return events;
  }

  LogCapture log;
  bool failed = false;
};
using Events = std::vector<std::string>;

TEST_F(DriveTest, RunsLinesInOrderAtTheirTime) {
  const Events events =
      run("# a remark\n"
          "0 profile fresh\n"
          "0 window 64 32\n"
          "0 see first   # the frame is complete\n"
          "0 do second\n"
          "0.1 click 10 20\n"
          "0.15 press D\n"
          "0.15 see third\n"
          "0.15 screenshot drive.png\n"
          "0.15 release D\n");
  EXPECT_EQ(events, (Events{"1 see first", "2 do second", "6 MouseLeft is down", "9 D is down", "9 see third"}));
  EXPECT_FALSE(failed);
  EXPECT_FALSE(exists(Application::dataFolder()));
  EXPECT_GT(std::filesystem::file_size(std::filesystem::path(testing::TempDir()) / "drive.png"), 0u);
}

TEST_F(DriveTest, FailsOnErrorsThatWereNotAnnounced) {
  run("0 press Nothing\n0 see it");
  EXPECT_TRUE(failed);
  EXPECT_EQ(log.lines.at(0).text, "script.txt:1: press Nothing: there is no key \"Nothing\"");
  run("0 allow no key\n0 press Nothing");
  EXPECT_TRUE(failed);  // a mistake of the script itself is none of the program's
  EXPECT_THROW(run("0 see\nsoon see"), ArgumentError);
  EXPECT_THROW(run("1 see\n0 see"), ArgumentError);
}

TEST_F(DriveTest, PointsAtWhatIsCalledSo) {
  SceneObject& menu = CreateObject("menu");
  menu.AddComponent<Canvas>();
  menu.AddComponent<CanvasRaycaster>();
  const auto add = [&menu](std::string_view name, float left) -> SceneObject& {
    SceneObject& object = CreateObject(name, &menu);
    object.AddComponent<Image>();
    Rect& rect = Rect::Ensure(object);
    rect.SetInset(0, left, 20);
    rect.SetInset(1, 0, 20);
    return object;
  };
  add("new game", 0);
  add("slot", 20);
  add("slot", 40);
  add("covered", 60);
  add("cover", 60);
  add("off", 80).SetActive(false);
  add("hat 3", 80);
  const Events events =
      run("0 window 100 50\n"
          "0 move new game\n0 where\n"
          "0 move menu/slot#2 0.2 0.1\n0 where\n"
          "0 move hat 3\n0 where\n0 move hat 3 0.2 0.1\n0 where\n"
          "0 move slot\n0 move covered\n0 move off\n0 move away\n0 move cover 2\n");
  EXPECT_EQ(events, (Events{"10 40", "44 48", "90 40", "84 48"}));
  ASSERT_EQ(log.lines.size(), 5u);
  EXPECT_THAT(log.lines[0].text, testing::EndsWith("several are called so:\n  menu/slot#1\n  menu/slot#2"));
  EXPECT_THAT(log.lines[1].text, testing::EndsWith("menu/covered: a press there meets menu/cover"));
  EXPECT_THAT(log.lines[2].text, testing::EndsWith("menu/off: it is switched off"));
  EXPECT_THAT(log.lines[3].text, testing::EndsWith("there is no such thing"));
  EXPECT_THAT(log.lines[4].text, testing::EndsWith("\"2\" is too much"));
}

TEST_F(DriveTest, QuitsInPeaceWhenTheTerminalCloses) {
  Loop loop(Loop::Pace::Driven);
  const Window window(loop, "Test", {64, 32});
  std::raise(SIGPIPE);
  loop.Step(Clock::drivenFrame);
  EXPECT_FALSE(loop.IsQuitting());
  std::raise(SIGHUP);
  loop.Step(Clock::drivenFrame);
  EXPECT_TRUE(loop.IsQuitting());
}

// Some makers write A on the button to the right. Content names them by place, and so do the pictures of keys. Letters
// steer, and no input method is to make words of them.
TEST_F(DriveTest, TakesButtonsByPlaceAndLettersAsKeys) {
  run("0 see it");
  EXPECT_FALSE(SDL_IsTextInputActive());
  const SDL_JoystickGUID pad = SDL_JoystickGetGUIDFromString("030000007e0500000920000011810000");
  const std::unique_ptr<char, decltype(&SDL_free)> buttons(SDL_GameControllerMappingForGUID(pad), &SDL_free);
  ASSERT_TRUE(buttons);
  EXPECT_THAT(buttons.get(), testing::HasSubstr(",a:b0,b:b1,"));
}

}  // namespace
}  // namespace Engine
