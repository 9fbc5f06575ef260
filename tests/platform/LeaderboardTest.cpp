/*
 * Checks how a Leaderboard turns the answers of a service into lists of entries, keeps them, and
 * copes when answers are late, refused or broken off. The service here is the local one with
 * switches on top: a test sets them, asks the board, and steps the loop until the task is done.
 * Counters on the service show how often the board really asked.
 */
#include "platform/Leaderboard.h"

#include <gtest/gtest.h>

#include "../LoggedErrors.h"
#include "engine/Log.h"
#include "engine/draw/Texture.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"

namespace Platforms {
namespace {

// Answers when it is told to, and may refuse or break off.
class Service final : public LocalGameServices {
 public:
  explicit Service(const std::filesystem::path& folder) : LocalGameServices(folder, {}) {}

  Task<std::optional<Scores>> LoadScores(std::string board, ScoresFrom from, ScoresOf of, int rows,
                                         bool anew) override {
    ++questions;
    // The local service is asked before the waiting starts, so silence holds back the answer and
    // not the question. The switches are read after the silence and can still be changed during
    // it.
    const auto answer = LocalGameServices::LoadScores(board, from, of, rows, anew);
    while (isSilent) co_await Engine::Wait::frame();
    if (isBroken) throw Engine::Error("broken off");
    auto scores = co_await answer;
    if (refuses) scores.reset();
    co_return scores;
  }
  Task<bool> ReportScore(std::string board, int64_t score) override {
    ++questions;
    const auto answer = LocalGameServices::ReportScore(board, score);
    while (isSilent) co_await Engine::Wait::frame();
    // A refusal only changes the answer: the local service has been given the score by then.
    co_return !refuses && co_await answer;
  }
  // Never granted beforehand, so the board has to ask for friends, and requests counts how often
  // it does.
  Task<bool> CanSeeFriends() override { co_return false; }
  Task<bool> AskForFriends() override {
    ++requests;
    co_return !refuses;
  }
  Task<std::shared_ptr<const Engine::Texture>> LoadPicture(std::string address) override {
    addresses.push_back(address);
    co_return std::make_shared<Engine::Texture>(1, 1);
  }

  bool isSilent = false, isBroken = false, refuses = false;
  int questions = 0, requests = 0;
  std::vector<std::string> addresses;
};

struct LeaderboardTest : testing::Test {
  LeaderboardTest() {
    // Values run from 10 to 1500. Rivals 50, 100 and 150 are the friends, and only the best one
    // has a picture.
    for (int i = 1; i <= 150; ++i)
      service->rivals.push_back(
          {{.id = std::to_string(i), .name = "R", .picture = i == 150 ? "http://a" : ""}, i % 50 == 0, 10 * i});
  }
  ~LeaderboardTest() override { std::filesystem::remove_all(folder); }

  template <class T>
  T Wait(const Task<T>& task) {
    // Unlike a bare service, the board may have its answer ready at once, so a finished task is
    // fine here.
    for (int i = 0; i < 20 && !task.IsDone(); ++i) loop.Step();
    return task.GetResult();
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("ranks-{}", getpid());
  Engine::Loop loop{Engine::Loop::Pace::Driven};
  std::shared_ptr<Service> service = std::make_shared<Service>(folder);
  Leaderboard board{service, "endless", "player"};
};

TEST_F(LeaderboardTest, ThePlayerIsOneEntryInAllLists) {
  // There is no entry for the player until a score has been sent.
  EXPECT_EQ(Wait(board.GetUserEntryAsync()), nullptr);
  EXPECT_TRUE(Wait(board.SendUserScoreAsync(255)));
  const auto user = Wait(board.GetUserEntryAsync());
  EXPECT_TRUE(user->IsUser);
  // Rivals 26 to 150 have 260 points or more, which puts 125 of them ahead of 255.
  EXPECT_EQ(user->GetPosition(), 126u);

  const auto top = Wait(board.GetEntriesAsync(LeaderboardType::Top));
  EXPECT_EQ(top.size(), 100u);
  EXPECT_EQ(top[0]->Name, "R");
  EXPECT_NE(top[0]->GetAvatar(), nullptr);
  // The picture is asked for once, and with the secure scheme in place of the plain one.
  EXPECT_EQ(service->addresses, std::vector<std::string>{"https://a"});
  const auto around = Wait(board.GetEntriesAsync(LeaderboardType::AroundUser));
  // Compares pointers: the list holds the very object that the board returned as the user's entry,
  // not a copy with the same values.
  EXPECT_EQ(std::ranges::count(around, user), 1);
  EXPECT_EQ(Wait(board.GetEntriesAsync(LeaderboardType::Friends)).size(), 4u);
  EXPECT_EQ(board.GetCachedEntries(LeaderboardType::AroundUser), around);

  user->Refresh(1, 100);               // old news
  EXPECT_EQ(user->GetPosition(), 4u);  // among friends
  // With nobody else left, the same entry object moves up to first place.
  service->rivals.clear();
  EXPECT_EQ(Wait(board.GetEntriesAsync(LeaderboardType::Top)), Leaderboard::Entries{user});
  EXPECT_EQ(user->GetPosition(), 1u);
}

TEST_F(LeaderboardTest, EachQuestionIsAskedOnceAtATime) {
  service->isSilent = true;
  const auto first = board.GetEntriesAsync(LeaderboardType::Top), second = board.GetEntriesAsync(LeaderboardType::Top);
  const auto score = board.SendUserScoreAsync(500), other = board.SendUserScoreAsync(9000);
  loop.Step();
  // Four calls make two questions, one for the list and one for the score.
  EXPECT_EQ(service->questions, 2);
  service->isSilent = false;
  EXPECT_EQ(Wait(first), Wait(second));
  EXPECT_TRUE(Wait(score) && Wait(other));
  // The 9000 joined the report already under way and was not sent itself, so 500 is what the
  // service knows.
  EXPECT_EQ(Wait(board.GetUserEntryAsync())->GetValue(), 500u);
}

// Time-outs go by real time: the game stands still while its screens are open.
TEST_F(LeaderboardTest, NobodyWaitsForABadServiceForLong) {
  allowError("broken off");
  allowError("Timeout on GettingTopEntries for endless leaderboard (exceeded 15s)");
  const auto before = Wait(board.GetEntriesAsync(LeaderboardType::Top));
  // The scale belongs to the whole clock, not to this test, so it is set back to 1 below.
  Engine::Clock::setTimeScale(0);
  service->isSilent = true;
  const auto waiting = board.GetEntriesAsync(LeaderboardType::Top);
  // At 60 steps a second this is 14 seconds, still within the limit of 15. Two more seconds pass
  // it, and the list from before is handed out instead.
  for (int i = 0; i < 14 * 60; ++i) loop.Step();
  EXPECT_FALSE(waiting.IsDone());
  for (int i = 0; i < 2 * 60; ++i) loop.Step();
  EXPECT_EQ(waiting.GetResult(), before);
  Engine::Clock::setTimeScale(1);

  service->isSilent = false;
  service->isBroken = true;
  // A broken answer also falls back on the last list, while a refusal below gives an empty one.
  EXPECT_EQ(Wait(board.GetEntriesAsync(LeaderboardType::Top)), before);
  service->isBroken = false;
  service->refuses = true;
  EXPECT_TRUE(Wait(board.GetEntriesAsync(LeaderboardType::Top)).empty());
  EXPECT_FALSE(Wait(board.SendUserScoreAsync(70)));
  for (int i = 1; i <= 2; ++i) {
    EXPECT_TRUE(Wait(board.GetEntriesAsync(LeaderboardType::Friends)).empty());
    EXPECT_EQ(service->requests, i);  // a refusal may be taken back
  }
}

TEST_F(LeaderboardTest, WithoutAUserItStaysEmpty) {
  // An empty user id keeps the board from asking the service at all, for scores as well as for
  // lists.
  Leaderboard empty(service, "endless", "");
  EXPECT_FALSE(Wait(empty.SendUserScoreAsync(5)));
  EXPECT_TRUE(Wait(empty.GetEntriesAsync(LeaderboardType::Top)).empty());
  EXPECT_EQ(service->questions, 0);
}

}  // namespace
}  // namespace Platforms
