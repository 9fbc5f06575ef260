#include "LoggedErrors.h"

#include <gtest/gtest.h>

#include "engine/Log.h"

namespace {

std::vector<std::string> allowed;

class LoggedErrors final : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    _before = Engine::Log::setHandler([this](const Engine::LogEntry& entry) {
      const auto isInText = [&](const std::string& text) { return entry.text.find(text) != entry.text.npos; };
      if (std::ranges::any_of(allowed, isInText)) return;
      _before(entry);
      if (entry.level >= Engine::LogLevel::Error) ADD_FAILURE() << entry.text << " " << entry.context;
    });
  }
  void OnTestEnd(const testing::TestInfo&) override {
    Engine::Log::setHandler(std::move(_before));
    allowed.clear();
  }

  Engine::LogHandler _before;
};

[[maybe_unused]] const bool isInstalled = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new LoggedErrors);  // the list owns it
  return true;
}();

}  // namespace

void allowError(std::string text) { allowed.push_back(std::move(text)); }
