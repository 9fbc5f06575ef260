/*
 * Drives the console in two ways: by Run with a whole command line, and by simulated keys over
 * several frames. The Echo command leaves its words in a shared list, and the log capture keeps
 * what the console answers, so the tests read results from these two places.
 */
#include "engine/canvas/Console.h"

#include <gtest/gtest.h>

#include "engine/Errors.h"
#include "engine/device/Devices.h"

namespace Engine {
namespace {

// This outlives the single test, so the fixture empties it before each one.
std::vector<std::string> heard;

struct Echo final : ConsoleCommand {
  Echo() : ConsoleCommand("echo", "repeats", "usage:\n\t[<word>]") {}
  void Execute(const std::vector<std::string>& words) override {
    if (words.empty()) throw ArgumentError("nothing to repeat");
    heard = words;
  }
};

struct ConsoleTest : testing::Test {
  ConsoleTest() {
    Devices::reset();
    heard.clear();
    console.Add(std::make_unique<Echo>());
  }
  // The key is released after the step, so that the console sees it held during that frame.
  void Tap(Key key, std::string_view typed = {}) {
    Devices::press(key);
    Devices::type(typed);
    loop.Step();
    Devices::release(key);
    Devices::endFrame();
  }

  LogCapture log;
  Loop loop{Loop::Pace::Driven};
  Console console{loop};
};

TEST_F(ConsoleTest, CommandsGetTheirWords) {
  console.Run("ECHO  a -b ");
  // Words are split at each single space, so doubled and trailing spaces give empty words. The
  // command's name is matched without regard to case.
  EXPECT_EQ(heard, (std::vector<std::string>{"", "a", "-b", ""}));
  console.Run("echo \"two words\" c");
  EXPECT_EQ(heard, (std::vector<std::string>{"two words", "c"}));
  console.Run("ecco x");
  console.Run("echo");
  console.Run("help echo");
  ASSERT_EQ(log.lines.size(), 3u);
  EXPECT_EQ(log.lines[0].text, "Unknown Command: ecco");
  // The exception is caught within Run and logged.
  EXPECT_EQ(log.lines[1].level, LogLevel::Exception);
  EXPECT_EQ(log.lines[2].text, "usage:\n\t[<word>]");
}

TEST_F(ConsoleTest, TakesKeysWhileItIsOpen) {
  std::string toggles;
  const Subscription toggled = Console::Toggled.Subscribe([&](bool isOpen) { toggles += isOpen ? '+' : '-'; });
  Tap(Key::E, "echo no");
  Tap(Key::Backquote, "`");
  Tap(Key::E, "echo дa");
  // Backspace takes the whole last letter, although it is two bytes long in UTF-8.
  Tap(Key::Backspace);
  Tap(Key::Enter);
  EXPECT_EQ(heard, std::vector<std::string>{"д"});
  Tap(Key::E, "echo two");
  Tap(Key::Enter);
  console.Run("echo two");  // remembered once
  Tap(Key::Up);
  // Had the repeated command been stored twice, this second step back would still find "echo two".
  Tap(Key::Up);
  Tap(Key::Enter);
  EXPECT_EQ(heard, std::vector<std::string>{"д"});
  Tap(Key::Backquote, "`");
  EXPECT_EQ(toggles, "+-");
}

}  // namespace
}  // namespace Engine
