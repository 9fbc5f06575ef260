#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <numeric>
#include <thread>

#include "engine/Errors.h"
#include "engine/loop/Background.h"
#include "engine/loop/Jobs.h"

namespace Engine {
namespace {

TEST(Jobs, FollowersSeeWhatTheyWaitedFor) {
  for (int round = 0; round < 200; ++round) {
    std::vector<int> numbers(1000), doubled(1000);
    const JobHandle filled = Jobs::runFor(1000, 32, [&](int i) { numbers[i] = i; });
    const JobHandle copied = Jobs::runFor(
        1000, 128, [&](int i) { doubled[i] = 2 * numbers[i]; }, filled);
    int sum = 0, count = 0;
    const JobHandle summed = Jobs::run([&] { sum = std::accumulate(doubled.begin(), doubled.end(), 0); }, copied);
    const JobHandle counted = Jobs::run([&] { count = static_cast<int>(numbers.size()); });
    const JobHandle both = Jobs::all({summed, counted});
    both.Complete();
    EXPECT_TRUE(copied.IsDone());
    EXPECT_EQ(sum, 999000);
    EXPECT_EQ(count, 1000);
  }
}

TEST(Jobs, ErrorsReachWhoeverCompletes) {
  std::atomic<int> ran = 0;
  const JobHandle failing = Jobs::runFor(100, 1, [&](int i) {
    ++ran;
    if (i == 50) throw Error("fifty");
  });
  EXPECT_THROW(failing.Complete(), Error);
  EXPECT_EQ(ran, 100);
  Jobs::runFor(
      0, 8, [](int) {}, failing)
      .Complete();
  JobHandle().Complete();
}

TEST(Jobs, ErrorsReachWhoeverCompletesWhatCameAfter) {
  const auto fail = [] { throw Error("broken"); };
  bool ran = false;
  EXPECT_THROW(Jobs::run([&] { ran = true; }, Jobs::run(fail)).Complete(), Error);
  EXPECT_TRUE(ran);
  const JobHandle ended = Jobs::run(fail);
  while (!ended.IsDone()) std::this_thread::yield();
  EXPECT_THROW(Jobs::all({ended, Jobs::run([] {})}).Complete(), Error);
}

TEST(Jobs, JobsMayCompleteJobs) {
  std::atomic<int> sum = 0;
  Jobs::runFor(16, 1, [&](int) { Jobs::runFor(16, 1, [&](int i) { sum += i; }).Complete(); }).Complete();
  EXPECT_EQ(sum, 16 * 120);
}

TEST(Jobs, WhoeverWaitsDoesNoWorkOfOthers) {
  const auto me = std::this_thread::get_id();
  std::atomic<bool> hasStrayed = false;
  const auto read = [&](int) {
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    if (std::this_thread::get_id() == me) hasStrayed = true;
  };
  const JobHandle files = Jobs::runFor(100, 1, read);
  const JobHandle first = Jobs::run([] {});
  Jobs::run([] {}, first).Complete();
  EXPECT_FALSE(hasStrayed);
  files.Complete();
}

TEST(Background, OneResultMayForgetTheNext) {
  std::string told;
  uint64_t second = 0;
  Background::run([] {},
                  [&] {
                    told += '1';
                    Background::forget(second);
                  });
  second = Background::run([] {}, [&] { told += '2'; });
  Background::deliver(true);
  EXPECT_EQ(told, "1");
}

TEST(Background, WorksInTurnWaitForEachOtherAndForNobodyElse) {
  std::promise<void> outside;
  std::string order;
  for (const char name : {'1', '2', '3'}) {
    Background::runInTurn(
        [&, name] {
          if (name == '1') outside.get_future().wait();  // until one that was begun later has run
          order += name;
        },
        [] {});
  }
  Background::run([&] { outside.set_value(); }, [] {});
  Background::deliver(true);
  EXPECT_EQ(order, "123");
}

}  // namespace
}  // namespace Engine
