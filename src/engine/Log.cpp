#include "engine/Log.h"

#include <cstdio>
#include <mutex>

namespace Engine {
namespace {

void print(const LogEntry& entry) {
  static constexpr std::string_view marks[] = {"", "warning: ", "error: ", "exception: "};
  const std::string_view about = entry.context.empty() ? "" : " · ";
  const std::string line =
      fmt::format("{}{}{}{}\n", marks[static_cast<int>(entry.level)], entry.text, about, entry.context);
  std::fwrite(line.data(), 1, line.size(), stderr);  // lost where the disk is full, which must stop nobody
}

std::recursive_mutex lock;  // a handler may log

LogHandler& handler() {
  static LogHandler current = print;
  return current;
}

}  // namespace

void Log::write(LogLevel level, std::string_view text, std::string_view context) {
  const std::scoped_lock guard(lock);
  handler()({level, text, context});
}

void Log::exception(const std::exception& error, std::string_view context) {
  write(LogLevel::Exception, error.what(), context);
}

LogHandler Log::setHandler(LogHandler replacement) {
  const std::scoped_lock guard(lock);
  return std::exchange(handler(), std::move(replacement));
}

LogCapture::LogCapture()
    : _before(Log::setHandler([this](const LogEntry& entry) {
        lines.push_back({entry.level, std::string(entry.text), std::string(entry.context)});
      })) {}

LogCapture::~LogCapture() { Log::setHandler(std::move(_before)); }

}  // namespace Engine
