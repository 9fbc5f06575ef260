#pragma once
// Puts what is logged in other words, as long as it lives; the text of an exception follows after its new one. Begin
// and end it while no other thread logs. Several end in the opposite order of their beginning. Take it where a library
// doesn't know what it was working on.
//
//   const LoggerEventualizer loading([](auto, std::string_view text) { return fmt::format("{}: {}", file, text); });

#include <optional>

#include "engine/Log.h"

namespace Core {

class LoggerEventualizer {
 public:
  // Returns the new text, or nothing to leave the old one.
  using ModifyLog = std::function<std::optional<std::string>(Engine::LogLevel level, std::string_view text)>;

  explicit LoggerEventualizer(ModifyLog modifyLog)
      : _previousHandler(Engine::Log::setHandler([this, modifyLog = std::move(modifyLog)](Engine::LogEntry entry) {
          std::optional<std::string> text = modifyLog(entry.level, entry.text);
          if (text && entry.level == Engine::LogLevel::Exception) text->append(": ").append(entry.text);
          if (text) entry.text = *text;
          _previousHandler(entry);
        })) {}
  ~LoggerEventualizer() { Engine::Log::setHandler(std::move(_previousHandler)); }
  LoggerEventualizer(const LoggerEventualizer&) = delete;

 private:
  Engine::LogHandler _previousHandler;
};

}  // namespace Core
