#include <chrono>

#include <gmock/gmock.h>

#include "database/ContentCheck.h"

namespace Database {
namespace {

// The content that the program ships with.
TEST(Content, HasNoMistakes) {
  for (const auto& mistake : Load("content/Database")) ADD_FAILURE() << mistake.ToText();
  InitUnmanagedParameters();
  for (const auto& mistake : CheckContent()) ADD_FAILURE() << mistake.ToText();
}

}  // namespace
}  // namespace Database
