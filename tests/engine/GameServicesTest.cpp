#include "engine/device/GameServices.h"

#include <gtest/gtest.h>

#include "engine/loop/Loop.h"

namespace Engine {
namespace {

template <class T>
T wait(Loop& loop, const Task<T>& task) {
  EXPECT_FALSE(task.IsDone());
  for (int i = 0; i < 3 && !task.IsDone(); ++i) loop.Step();
  return task.GetResult();
}

TEST(GameServices, TheStandInRanksPlayers) {
  Loop loop(Loop::Pace::Driven);
  LocalGameServices services({"first", "second"});
  EXPECT_EQ(wait(loop, services.SignIn()), "player");
  EXPECT_TRUE(wait(loop, services.CompleteAchievement("second")));
  EXPECT_FALSE(wait(loop, services.CompleteAchievement("third")));
  EXPECT_TRUE(wait(loop, services.LoadAchievements())[1].isCompleted);

  for (int i = 1; i <= 9; ++i)
    services.players.push_back({{.id = std::to_string(i)}, i % 3 == 0, {{"endless", 100 * i}}});
  wait(loop, services.ReportScore("endless", 550));
  wait(loop, services.ReportScore("endless", 20));  // the better one stays
  const auto ranks = [&](ScoresFrom from, ScoresOf of, int rows) {
    const auto scores = wait(loop, services.LoadScores("endless", from, of, rows, true));
    std::string text = fmt::format("{}:", scores->own->rank);
    for (const auto& score : scores->all) text += fmt::format(" {}={}", score.rank, score.player);
    return text;
  };
  EXPECT_EQ(ranks(ScoresFrom::Top, ScoresOf::Everybody, 2), "5: 1=9 2=8");
  EXPECT_EQ(ranks(ScoresFrom::AroundPlayer, ScoresOf::Everybody, 3), "5: 4=6 5=player 6=5");
  EXPECT_EQ(ranks(ScoresFrom::AroundPlayer, ScoresOf::Everybody, 1), "5: 5=player");
  EXPECT_EQ(ranks(ScoresFrom::Top, ScoresOf::Friends, 9), "3: 1=9 2=6 3=player 4=3");
  EXPECT_FALSE(wait(loop, services.LoadScores("other", ScoresFrom::Top, ScoresOf::Everybody, 9, false))->own);
}

}  // namespace
}  // namespace Engine
