#pragma once
// The program's log. Messages may come from any thread; the handler is called with a lock held, one message at a time.

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include <fmt/format.h>

#include "engine/Enum.h"

namespace Engine {

ENUM(LogLevel, Message, Warning, Error, Exception)

struct LogEntry {
  LogLevel level;
  std::string_view text;
  std::string_view context;  // what the message is about: an object's name, a file and key; may be empty
};

using LogHandler = std::function<void(const LogEntry&)>;

namespace Log {

void write(LogLevel level, std::string_view text, std::string_view context = {});
void exception(const std::exception& error, std::string_view context = {});

template <class... A>
void message(fmt::format_string<A...> text, A&&... args) {
  write(LogLevel::Message, fmt::format(text, std::forward<A>(args)...));
}
template <class... A>
void warning(fmt::format_string<A...> text, A&&... args) {
  write(LogLevel::Warning, fmt::format(text, std::forward<A>(args)...));
}
template <class... A>
void error(fmt::format_string<A...> text, A&&... args) {
  write(LogLevel::Error, fmt::format(text, std::forward<A>(args)...));
}

// Replaces the handler and returns the one there was; the first one prints to the standard error stream.
LogHandler setHandler(LogHandler handler);

}  // namespace Log

// Gathers what is logged while it lives, in place of the handler there was. For tests and for whoever retries quietly.
class LogCapture {
 public:
  struct Line {
    LogLevel level;
    std::string text, context;
    std::thread::id thread = std::this_thread::get_id();  // that has logged it
  };

  LogCapture();
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;

  std::vector<Line> lines;

 private:
  LogHandler _before;
};

}  // namespace Engine
