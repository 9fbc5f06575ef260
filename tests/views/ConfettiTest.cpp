#include "views/marks/Confetti.h"

#include <gtest/gtest.h>

#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Template.h"

namespace ScenoComponents {
namespace {

TEST(ConfettiTest, PiecesClimbToTheirHeightsAndFallOutWhileTheGameStandsStill) {
  Engine::Loop loop{Engine::Loop::Pace::Driven};
  const Engine::SceneObject& original = Engine::Assets::load<Engine::Template>("UI/HUD/Confetti")->GetOriginal();
  Engine::SceneObject& object = Engine::Instantiate(original);
  auto& confetti = object.GetComponent<ConfettiGenerator>();
  confetti.Setup();
  Engine::SceneObject& pieces = object.Find("pieces");
  const auto first = [&] { return Engine::Rect::Of(&pieces.GetChild(0))->GetAnchoredPosition().y; };
  const auto pass = [&](float seconds) {
    for (float left = seconds; left > 0; left -= static_cast<float>(Engine::Clock::drivenFrame)) loop.Step();
  };
  const float height = Engine::Rect::Of(&object)->GetSize().y;
  EXPECT_FALSE(pieces.IsActive());

  Engine::Clock::setTimeScale(0);
  confetti.PlayAnimation();
  pass(0.6f);
  EXPECT_TRUE(pieces.IsActive());
  EXPECT_GT(first(), height * 0.9f);
  pass(8);
  EXPECT_FALSE(pieces.IsActive()) << "the last one has fallen";

  confetti.PlayAnimation();
  pass(0.3f);
  confetti.SkipAnimation();
  EXPECT_FALSE(pieces.IsActive());
  EXPECT_EQ(first(), 0);
  Engine::Clock::setTimeScale(1);
}

}  // namespace
}  // namespace ScenoComponents
