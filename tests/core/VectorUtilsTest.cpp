#include "core/VectorUtils.h"

#include <gtest/gtest.h>

namespace Core {
namespace {

TEST(VectorUtils, ReadsVectors) {
  const std::pair<const char*, std::optional<glm::vec2>> cases[] = {
      {"(1; 2)", glm::vec2(1, 2)},
      {"pos = ( -1.5 ;2,25 ) end", glm::vec2(-1.5f, 2.25f)},
      {"(x) (3;4)", glm::vec2(3, 4)},
      {"(1, 2)", {}},
      {"1; 2", {}},
      {"(1.; 2)", {}},
      {"(; 2)", {}},
      {"", {}},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(TryToFloat2(text), wanted) << text;
}

}  // namespace
}  // namespace Core
