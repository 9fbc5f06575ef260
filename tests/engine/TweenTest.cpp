#include <gtest/gtest.h>

#include "engine/loop/Clock.h"
#include "engine/loop/Curve.h"
#include "engine/loop/Loop.h"
#include "engine/loop/Tween.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

struct TweenTest : testing::Test {
  void Run(float seconds) {
    for (int i = 0; i < std::lround(seconds * 60); ++i) loop.Step();
  }
  Tween Number(int to, float seconds, int from = 0) {
    return Tween::Value<int>(nullptr, from, to, seconds, [this](int value) { number = value; });
  }
  std::function<void()> Tell(char what) {
    return [this, what] { told += what; };
  }
  Loop loop{Loop::Pace::Driven};
  int number = -1;
  std::string told;
};

TEST_F(TweenTest, RunsToItsEndOnItsClock) {
  Tween tween = Number(12, 1).OnComplete(Tell('c'));
  EXPECT_EQ(number, -1);
  Run(0.5f);
  EXPECT_EQ(number, 6);
  Clock::setTimeScale(0);
  Run(1);
  EXPECT_EQ(number, 6);
  Clock::setTimeScale(1);
  Run(0.5f);
  EXPECT_EQ(number, 12);
  EXPECT_FALSE(tween.IsActive());
  EXPECT_EQ(told, "c");
  EXPECT_NEAR(ease(Ease::OutSine, 0.5f), 0.7071f, 1e-4f);
}

TEST_F(TweenTest, KillLeavesAndCompleteFinishes) {
  Tween killed = Number(10, 1).OnComplete(Tell('c'));
  Run(0.5f);
  killed.Kill();
  EXPECT_EQ(number, 5);
  EXPECT_EQ(told, "");
  Tween completed = Number(20, 1).OnComplete(Tell('c'));
  completed.Complete();
  completed.Complete();
  EXPECT_EQ(number, 20);
  EXPECT_EQ(told, "c");
}

TEST_F(TweenTest, ReversesAndTellsAtItsStart) {
  Tween tween = Number(60, 1).OnComplete(Tell('c')).OnRewind(Tell('r'));
  Run(0.5f);
  tween.ChangeEnd(120);
  Run(0.25f);
  EXPECT_EQ(number, 90);
  tween.Reverse();
  Run(1);
  EXPECT_EQ(number, 0);
  EXPECT_EQ(told, "r");
  EXPECT_TRUE(tween.IsActive());
  tween.Reverse();
  Run(1);
  EXPECT_EQ(told, "rc");
}

TEST_F(TweenTest, SequencesLayTheirPartsOut) {
  // a counts for 0.5 s, then a pause, a call, and b with c beside it; the end is 0.3 s early.
  Tween sequence = Tween::Sequence(nullptr).SetUnscaled();
  int other = 0;
  sequence.Append(Number(10, 0.5f).OnComplete(Tell('a')))
      .AppendInterval(0.5f)
      .AppendCallback(Tell('|'))
      .Append(Number(20, 1, 10).OnComplete(Tell('b')))
      .Join(Tween::Value<int>(nullptr, 0, 5, 0.5f, [&](int value) { other = value; }).OnComplete(Tell('c')))
      .AppendInterval(0.3f)
      .AppendInterval(-0.3f)
      .Insert(0.25f, Number(10, 0.5f, 10).OnComplete(Tell('d')))
      .OnComplete(Tell('e'));
  EXPECT_FLOAT_EQ(sequence.GetDuration(), 2);
  Clock::setTimeScale(0);
  Run(0.9f);
  EXPECT_EQ(told, "ad");
  EXPECT_EQ(number, 10);
  Run(0.6f);
  EXPECT_EQ(told, "ad|c");
  EXPECT_EQ(number, 15);
  EXPECT_EQ(other, 5);
  Run(0.5f);
  EXPECT_EQ(told, "ad|cbe");
  EXPECT_FALSE(sequence.IsActive());
}

TEST_F(TweenTest, SkippingLeavesOutTheCallbacksAhead) {
  const auto make = [this] {
    return Tween(Tween::Sequence(nullptr).Append(Number(10, 1)).AppendCallback(Tell('|')).Append(Number(20, 1, 10)));
  };
  Tween sequence = make();
  Run(0.5f);
  sequence.Goto(1.5f);
  EXPECT_EQ(number, 15);
  EXPECT_EQ(told, "");
  Run(0.25f);
  EXPECT_NEAR(number, 17.5f, 0.6f);
  make().Complete(true);
  EXPECT_EQ(number, 20);
  EXPECT_EQ(told, "|");
}

TEST_F(TweenTest, YoyoReturns) {
  Tween flash = Number(10, 0.5f).SetLoops(2, true).OnComplete(Tell('c'));
  Run(0.5f);
  EXPECT_EQ(number, 10);
  Run(0.5f);
  EXPECT_EQ(number, 0);
  EXPECT_EQ(told, "c");
}

TEST_F(TweenTest, EndsWithItsOwnerWithoutACall) {
  SceneObject& owner = CreateObject("owner");
  const auto held = std::make_shared<int>();
  Tween tween =
      Tween::Value<float>(&owner, 0, 1, 1, [&owner, held](float) { owner.name = "moved"; }).OnComplete(Tell('c'));
  Tween sequence = Tween::Sequence(nullptr).Append(
      Tween::Value<float>(&owner, 0, 1, 1, [&owner, held](float) { owner.name = "moved"; }));
  Run(0.1f);
  Destroy(owner);
  EXPECT_FALSE(tween.IsActive());
  Run(2);
  EXPECT_EQ(told, "");
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(TweenTest, APartMayEndItselfWithTheValueItSets) {
  Tween part;
  const auto seen = std::make_shared<int>();
  part = Tween::Value<int>(nullptr, 0, 10, 1, [&part, seen](int value) {
    part.Kill();
    *seen = value;
  });
  Tween::Sequence(nullptr).Append(part);
  Run(0.5f);
  EXPECT_EQ(seen.use_count(), 1);
}

TEST_F(TweenTest, CurvesPassThroughTheirPoints) {
  const Curve curve{{{0, 0, 0, 2}, {0.5f, 1, 2, 0}, {1, 1, 0, 0}}};
  EXPECT_FLOAT_EQ(curve.At(0.25f), 0.5f);
  EXPECT_FLOAT_EQ(curve.At(0.75f), 1);
  EXPECT_FLOAT_EQ(curve.At(-1), 0);
  EXPECT_FLOAT_EQ(curve.At(3), 1);
}

}  // namespace
}  // namespace Engine
