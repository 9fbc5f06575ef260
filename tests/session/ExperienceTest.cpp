#include "session/ExperienceSystems.h"

#include <gtest/gtest.h>

namespace Systems {
namespace {

TEST(Experience, LevelsFollowTheCurve) {
  const struct {
    ExperienceReceiver curve;
    float experience;
    int level;
    float percent;
  } table[] = {
      {{100, 50, 1.f}, 99, 1, 0.99f},
      {{100, 50, 1.f}, 100, 2, 0},
      {{100, 50, 1.f}, 260, 3, 0.05f},  // from 100 it takes 150, then 200
      {{100, 0, 2.f}, 400, 3, 0.25f},
  };
  for (const auto& row : table) {
    const Level level = levelOf(row.curve, row.experience);
    EXPECT_EQ(level.number, row.level) << row.experience;
    EXPECT_NEAR(level.percent, row.percent, 1e-5f) << row.experience;
  }
}

TEST(Experience, CurvesThatStandStillEnd) {
  EXPECT_GT(levelOf({100, 0, 0.5f}, 1000).number, 1);
  EXPECT_EQ(levelOf({100, -100, 1.f}, 1000).number, 2);
}

}  // namespace
}  // namespace Systems
