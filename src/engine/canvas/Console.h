#pragma once
// The developers' console: commands that look into the running program and change it, below the latest lines of its
// log. The key beside 1 opens and closes it, the arrows bring back earlier lines, "help" lists the commands.
//
//   struct GreetCommand final : ConsoleCommand {
//     GreetCommand() : ConsoleCommand("greet", "says hello", "greet [<name>]") {}
//     void Execute(const std::vector<std::string>& words) override { Log::message("Hello {}", fmt::join(words, " ")); }
//   };
//   console.Add(std::make_unique<GreetCommand>());
//
// Commands answer through the log. In driven runs the script's `command` runs a line.

#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Log.h"
#include "engine/loop/Loop.h"

namespace Engine {

class Painter;

class ConsoleCommand {
 public:
  ConsoleCommand(std::string_view word, std::string_view oneLine, std::string_view usage)
      : name(word), summary(oneLine), help(usage) {}
  virtual ~ConsoleCommand() = default;
  // With the words behind the command's own. Two blanks in a row have an empty word between them.
  virtual void Execute(const std::vector<std::string>& words) = 0;

  const std::string name, summary, help;
};

class Console {
 public:
  // Without its key it opens only by SetOpen.
  explicit Console(Loop& loop, bool hasKey = true);
  ~Console();
  Console(const Console&) = delete;
  Console& operator=(const Console&) = delete;
  static Console& Get();

  void Add(std::unique_ptr<ConsoleCommand> command);
  // A line as it is typed. The case of the command's name doesn't count, and "two words" in quotes are one.
  void Run(std::string_view line);

  bool IsOpen() const { return _isOpen; }
  void SetOpen(bool open);
  // Whoever reads keys leaves them to the console as long as it is open.
  static Event<bool> Toggled;

 private:
  void ReadKeys();
  void Draw(Painter& painter);
  void Help(const std::vector<std::string>& words) const;

  std::map<std::string, std::unique_ptr<ConsoleCommand>> _commands;  // by their names in capitals
  const bool _hasKey;
  bool _isOpen = false;
  std::string _input;
  std::vector<std::string> _history;
  size_t _recalled = 0;  // from the history; its size: none

  std::mutex _lock;  // of the lines, which may come from any thread
  std::deque<std::string> _lines;
  LogHandler _logBefore;
  Subscription _devices, _drawing;
};

}  // namespace Engine
