// An error that is logged fails the test during which it happens, unless the test gathers it (Engine::LogCapture):
// systems, events and tasks catch what goes wrong in them, and go on.

#include <gtest/gtest.h>

#include "engine/Log.h"

namespace {

class LoggedErrors final : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    _before = Engine::Log::setHandler([this](const Engine::LogEntry& entry) {
      if (_before) _before(entry);
      if (entry.level >= Engine::LogLevel::Error) ADD_FAILURE() << entry.text << " " << entry.context;
    });
  }
  void OnTestEnd(const testing::TestInfo&) override { Engine::Log::setHandler(std::move(_before)); }

  Engine::LogHandler _before;
};

[[maybe_unused]] const bool isInstalled = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new LoggedErrors);  // the list owns it
  return true;
}();

}  // namespace
