#include <chrono>

#include <gmock/gmock.h>

#include "database/Database.h"

namespace Database {
namespace {

// The content that the program ships with.
TEST(Content, HasNoMistakes) {
  const auto start = std::chrono::steady_clock::now();
  const auto mistakes = Load("content/Database");
  const auto loaded = std::chrono::steady_clock::now();
  InitUnmanagedParameters();
  const auto ready = std::chrono::steady_clock::now();
  for (const auto& mistake : mistakes) ADD_FAILURE() << mistake.ToText();
  fmt::print("load {} µs, init {} µs\n", (loaded - start).count() / 1000, (ready - loaded).count() / 1000);
}

}  // namespace
}  // namespace Database
