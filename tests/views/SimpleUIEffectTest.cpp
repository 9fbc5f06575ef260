/*
 * Checks when a UI effect's object is switched on and off, with a delay and without. A small
 * template is written to a temporary folder and instantiated from there, then frames are stepped
 * by hand: the loop moves the clock, and the clip system runs on the time that the clock gives.
 */
#include "views/SimpleUIEffectAnimator.h"

#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>

#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Content.h"
#include "views/SpriteAnimation.h"

namespace ScenoComponents {
namespace {

TEST(SimpleUIEffectTest, AnEffectShowsForAsLongAsItPlays) {
  const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "effect";
  std::filesystem::create_directories(folder);
  std::filesystem::copy_file("content/Layers.json", folder / "Layers.json",
                             std::filesystem::copy_options::overwrite_existing);
  std::ofstream(folder / "Sold.json")
      << R"({ "Image": {}, "SimpleUIEffectAnimator": { "_containerKey": "UI/SellEffect", "_animKey": "run" } })";  // 0.5
                                                                                                                   // s
  Engine::Loop loop{Engine::Loop::Pace::Driven};
  Engine::Content::setRoot(folder);
  Engine::SceneObject& object = Engine::Instantiate(Engine::Assets::load<Engine::Template>("Sold")->GetOriginal());
  // The template is loaded by now, so later lookups go to the real content again.
  Engine::Content::setRoot("content");

  Norvec::World world;
  world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
  const auto clips = Norvec::Make<Systems::Animation::HUDAnimationSystem>(world);
  const auto pass = [&](float seconds) {
    // The tolerance keeps rounding left by the subtractions from costing an extra frame.
    for (float left = seconds; left > 1e-3f; left -= static_cast<float>(Engine::Clock::drivenFrame)) {
      loop.Step();
      clips->Run(Engine::Clock::unscaledDeltaTime());
    }
  };
  auto& effect = *object.GetComponent<SimpleUIEffectAnimator>();
  effect.Setup(world);
  EXPECT_FALSE(object.IsActive());

  for (int i = 0; i < 2; ++i) {  // again and again
    effect.SetEffect();
    // The clip lasts 0.5 s, so it is still on at 0.4 and over at 0.6.
    pass(0.4f);
    EXPECT_TRUE(object.IsActive());
    pass(0.2f);
    EXPECT_FALSE(object.IsActive());
  }

  effect.SetEffect(0.3f);
  pass(0.2f);
  EXPECT_FALSE(object.IsActive());
  pass(0.2f);
  EXPECT_TRUE(object.IsActive());
  effect.SetEffect(0.3f);
  // Without the removal the effect would begin at 0.3 and still be showing at 0.5.
  effect.RemoveEffect();
  pass(0.5f);
  EXPECT_FALSE(object.IsActive());
}

}  // namespace
}  // namespace ScenoComponents
