#include <gtest/gtest.h>

#include "engine/Log.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/loop/Routine.h"
#include "engine/loop/Task.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

struct RoutineTest : testing::Test {
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  Loop loop{Loop::Pace::Driven};
  std::string told;

  Routine Tell(char what, int times) {
    for (int i = 0; i < times; ++i) {
      told += what;
      co_await Wait::frame();
    }
  }
  Routine TellTwice() {
    co_await Tell('a', 2);
    co_await Tell('b', 1);
    told += 'c';
  }
};

class Worker : public Component {
 public:
  std::string* told = nullptr;
  Task<> Work() {
    co_await delay(0.1f);
    *told += "worked";
  }
  Task<int> Count() {
    co_await toBackground();
    const int count = static_cast<int>(GetObject().name.size());
    co_await toMain();
    co_return count;
  }
  EDITOR(Worker, Component)
};

TEST_F(RoutineTest, StepsAtOnceThenOnceAFrameInTheOrderOfStart) {
  Routine::Start(nullptr, [this] { return TellTwice(); });
  Routine::Start(nullptr, [this] { return Tell('x', 9); });
  EXPECT_EQ(told, "ax");
  Steps(3);
  EXPECT_EQ(told, "axaxbxcx");
}

TEST_F(RoutineTest, SegmentsGoByTheirClocks) {
  int frames = 0, real = 0, fixed = 0;
  Routine::CallEvery(nullptr, 0.1f, [&] { ++frames; });
  Routine::CallEvery(
      nullptr, 0.1f, [&] { ++real; }, Segment::RealTime);
  Routine::CallEvery(
      nullptr, 0.1f, [&] { ++fixed; }, Segment::FixedStep);
  Steps(60);
  EXPECT_EQ(frames, 11);
  EXPECT_EQ(fixed, 11);
  Clock::setTimeScale(0);
  Steps(60);
  EXPECT_EQ(frames, 11);
  EXPECT_EQ(real, 21);
  EXPECT_EQ(fixed, 11);
}

TEST_F(RoutineTest, OneAtATimeKeepsOrReplaces) {
  RoutineHandle handle;
  handle.StartUnlessRunning(nullptr, [this] { return Tell('a', 3); });
  handle.StartUnlessRunning(nullptr, [this] { return Tell('b', 3); });
  EXPECT_EQ(told, "a");
  handle.Restart(nullptr, [this] { return Tell('c', 3); });
  Steps(1);
  EXPECT_EQ(told, "acc");
  handle.Pause();
  Steps(5);
  EXPECT_TRUE(handle.IsRunning());
  handle.Resume();
  Steps(5);
  EXPECT_EQ(told, "accc");
  EXPECT_FALSE(handle.IsRunning());
}

TEST_F(RoutineTest, RoutinesEndWithTheirOwnerAndTheirParent) {
  auto& object = CreateObject("owner");
  auto& worker = object.AddComponent<Worker>();
  const auto left = std::make_shared<int>();
  const auto linger = [left]() -> Routine { co_await Wait::seconds(100); };
  RoutineHandle first = Routine::Start(&worker, linger);
  const RoutineHandle second = Routine::Start(&object, linger);
  const RoutineHandle child = Routine::Start(nullptr, linger);
  first.Link(child);
  EXPECT_GT(left.use_count(), 3);
  Destroy(worker);
  EXPECT_FALSE(first.IsRunning());
  Steps(1);
  EXPECT_FALSE(child.IsRunning());
  EXPECT_TRUE(second.IsRunning());
  Routine::StopAll(object);
  EXPECT_FALSE(second.IsRunning());
  Steps(1);
  EXPECT_EQ(left.use_count(), 2);  // the test's own two
}

TEST_F(RoutineTest, ARoutineMayStopItselfAndErrorsEndItAlone) {
  RoutineHandle handle;
  handle = Routine::Start(nullptr, [&]() -> Routine {
    co_await Wait::frame();
    handle.Stop();
    told += "last";
    co_await Wait::frame();
    told += "never";
  });
  Routine::Start(nullptr, [&]() -> Routine {
    co_await Wait::frame();
    throw Error("broken");
  });
  Routine::Start(nullptr,
                 [&]() -> Routine { co_await Wait::until([]() -> bool { throw Error("broken condition"); }); });
  LogCapture log;
  Steps(3);
  EXPECT_EQ(told, "last");
  ASSERT_EQ(log.lines.size(), 2u);
}

TEST_F(RoutineTest, TasksResumeOnTheMainLoopAndCanBeSharedOrTimedOut) {
  auto& worker = CreateObject("seven77").AddComponent<Worker>();
  const Task<int> count = worker.Count();
  EXPECT_FALSE(count.IsDone());
  const auto sum = [](Task<int> a, Task<int> b) -> Task<int> { co_return co_await a + co_await b; };
  const Task<int> both = sum(count, count);
  const Task<> slow = delay(1);
  const Task<bool> inTime = waitFor(slow, 0.5f);
  Steps(1);
  EXPECT_EQ(both.GetResult(), 14);
  Steps(31);
  EXPECT_FALSE(inTime.GetResult());
  EXPECT_FALSE(slow.IsDone());
  Steps(31);
  EXPECT_TRUE(slow.IsDone());
}

TEST_F(RoutineTest, TasksEndWithTheirOwner) {
  auto& worker = CreateObject("worker").AddComponent<Worker>();
  worker.told = &told;
  const Task<> work = worker.Work();
  const Task<int> inBackground = worker.Count();
  Destroy(worker.GetObject());
  Steps(20);
  EXPECT_EQ(told, "");
  EXPECT_THROW(work.GetResult(), TaskEnded);
  EXPECT_THROW(inBackground.GetResult(), TaskEnded);
}

TEST_F(RoutineTest, UnseenErrorsOfTasksAreLogged) {
  const auto fail = []() -> Task<> {
    co_await nextFrame();
    throw Error("unseen");
  };
  const auto failInBackground = []() -> Task<> {
    co_await toBackground();
    throw Error("behind");
  };
  LogCapture log;
  fail();
  failInBackground();
  const Task<> seen = whenAll(std::vector{fail(), delay(0)});
  Steps(3);
  EXPECT_THROW(seen.GetResult(), Error);
  ASSERT_EQ(log.lines.size(), 2u);
  EXPECT_EQ(log.lines[0].text, "behind");
  EXPECT_EQ(log.lines[1].text, "unseen");
}

TEST(LoopInPlay, RestsWithoutTheFocus) {
  Loop loop(Loop::Pace::Play);
  loop.SetFocused(false);
  for (int i = 0; i < 2; ++i) loop.Step();
  EXPECT_GT(Clock::unscaledDeltaTime(), 0.09f);
}

}  // namespace
}  // namespace Engine
