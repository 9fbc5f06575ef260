#include "platform/GameServices.h"

#include <fstream>

#include <gtest/gtest.h>

#include "engine/Log.h"
#include "engine/loop/Loop.h"

namespace Platforms {
namespace {

struct GameServicesTest : testing::Test {
  ~GameServicesTest() override { std::filesystem::remove_all(folder); }

  template <class T>
  T Wait(const Task<T>& task) {
    // An answer must not be there at once; after that it has five frames to arrive.
    EXPECT_FALSE(task.IsDone());
    for (int i = 0; i < 5 && !task.IsDone(); ++i) loop.Step();
    return task.GetResult();
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("services-{}", getpid());
  Engine::Loop loop{Engine::Loop::Pace::Driven};
};

TEST_F(GameServicesTest, TheLocalOneKeepsAchievementsAndScores) {
  {
    LocalGameServices services(folder, {"first", "second"});
    EXPECT_EQ(Wait(services.SignIn()), "player");
    EXPECT_TRUE(Wait(services.CompleteAchievement("second")));
    EXPECT_FALSE(Wait(services.CompleteAchievement("third")));
    const auto one = services.ReportScore("endless", 550), other = services.ReportScore("endless", 600);
    EXPECT_TRUE(Wait(one));
    // The second report was started together with the first and may be done by now. Wait would
    // object to a finished task, so the loop is stepped by hand.
    for (int i = 0; i < 5; ++i) loop.Step();
    EXPECT_TRUE(other.GetResult());
    EXPECT_TRUE(Wait(services.ReportScore("endless", 20)));  // the better one stays
  }
  // A new instance knows only what the one before it left on disk.
  LocalGameServices services(folder, {"first", "second"});
  const auto achievements = Wait(services.LoadAchievements());
  EXPECT_FALSE(achievements[0].isEarned);
  EXPECT_TRUE(achievements[1].isEarned);
  const auto scores = Wait(services.LoadScores("endless", ScoresFrom::Top, ScoresOf::Everybody, 9, true));
  EXPECT_EQ(scores->own->value, 600);
  EXPECT_EQ(scores->all.size(), 1u);  // nobody is invented
}

TEST_F(GameServicesTest, WhatWasNotWrittenIsNotReportedAsKept) {
  // A file in place of the folder makes writing fail. The second attempt must fail too, or the
  // first would have been remembered as kept; with the file gone it succeeds.
  std::ofstream(folder) << "in the way";
  LocalGameServices services(folder, {"first"});
  Engine::LogCapture log;
  EXPECT_FALSE(Wait(services.CompleteAchievement("first")));
  EXPECT_FALSE(Wait(services.CompleteAchievement("first")));
  std::filesystem::remove(folder);
  EXPECT_TRUE(Wait(services.CompleteAchievement("first")));
}

TEST_F(GameServicesTest, TheLocalOneRanksRivals) {
  LocalGameServices services(folder, {});
  // Rivals have 100 to 900 points, and 3, 6 and 9 are friends. With 550 the player stands behind
  // 9, 8, 7 and 6 at rank 5, but at rank 3 among friends.
  for (int i = 1; i <= 9; ++i) services.rivals.push_back({{.id = std::to_string(i)}, i % 3 == 0, 100 * i});
  Wait(services.ReportScore("endless", 550));
  const auto ranks = [&](ScoresFrom from, ScoresOf of, int rows) {
    const auto scores = Wait(services.LoadScores("endless", from, of, rows, true));
    // The player's own rank comes along even when the rows do not reach it, as with the top 2 and
    // rank 5.
    std::string text = fmt::format("{}:", scores->own->rank);
    for (const auto& score : scores->all) text += fmt::format(" {}={}", score.rank, score.player);
    return text;
  };
  EXPECT_EQ(ranks(ScoresFrom::Top, ScoresOf::Everybody, 2), "5: 1=9 2=8");
  EXPECT_EQ(ranks(ScoresFrom::AroundPlayer, ScoresOf::Everybody, 3), "5: 4=6 5=player 6=5");
  EXPECT_EQ(ranks(ScoresFrom::AroundPlayer, ScoresOf::Everybody, 1), "5: 5=player");
  EXPECT_EQ(ranks(ScoresFrom::Top, ScoresOf::Friends, 9), "3: 1=9 2=6 3=player 4=3");
}

}  // namespace
}  // namespace Platforms
