/*
 * Checks how the animation systems move clips on, tell their events and show their frames. The
 * fixture gives a world, a one-second clip with events at 0.5 and 1, and a receiver that writes
 * down what it hears. Each test makes the one system it needs, puts clips on entities, runs the
 * system for a chosen time and then compares the receiver's text or the sprite shown.
 */
#include <gtest/gtest.h>

#include "data/EntityExtensions.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "views/SpriteAnimation.h"

namespace Systems::Animation {
namespace {

// Hears of a clip's events.
class Receiver final : public Engine::Component, public IAnimationEventReceiver {
 public:
  void Process(const std::string& event, const SimpleAnimation&, SimpleAnimation& next) override {
    // The event is written down before act is called, so act can tell from told which event it is
    // in.
    told += event + " ";
    if (act) act(next);
  }

  std::string told;
  std::function<void(SimpleAnimation& next)> act;
  EDITOR(Receiver, Component)
};

struct SpriteAnimationTest : testing::Test {
  SpriteAnimationTest() { world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>()); }

  SimpleAnimation Clip(std::string_view name) {
    // The sprites, events and receiver belong to the fixture, so a clip is good for no longer than
    // the test.
    return {.key = animationKey(name), .length = 1, .sprites = sprites, .events = events, .eventReceiver = &receiver};
  }

  Engine::Loop loop{Engine::Loop::Pace::Driven};
  World world;
  Engine::Sprite sprite;
  const Engine::Sprite* const sprites[1] = {&sprite};
  const SimpleAnimation::Event events[2] = {{"hit", 0.5f}, {"end", 1}};
  Receiver& receiver = Engine::CreateObject("receiver").AddComponent<Receiver>();
};

TEST_F(SpriteAnimationTest, WhatNobodySeesStillComesToItsEvents) {
  const auto system = Norvec::Make<NoRenderAnimationSystem>(world);
  const Entity explosion = world.CreateEntity(), unit = world.CreateEntity();
  SimpleAnimation walk = Clip("run");
  walk.loop = true;
  explosion.Set(Clip("run"));
  unit.Set(walk);
  for (const Entity entity : {explosion, unit}) entity.Set<OutOfView>();
  // One run of 1.2 s passes both events. The clip that plays once tells them, while the looping
  // one stays at time 0 and tells nothing, or the text would hold each event twice.
  system->Run(1.2f);
  EXPECT_EQ(receiver.told, "hit end ");
  EXPECT_EQ(unit.Get<SimpleAnimation>().time, 0);
}

TEST_F(SpriteAnimationTest, EventsOfOneMomentComeInTheOrderOfAge) {
  const auto system = Norvec::Make<NoRenderAnimationSystem>(world);
  const SimpleAnimation::Event blows[] = {{"corpse", 0.5f}, {"first", 0.5f}, {"second", 0.5f}};
  for (const SimpleAnimation::Event& blow : blows) {
    SimpleAnimation clip = Clip("attack");
    clip.events = {&blow, 1};
    const Entity unit = world.CreateEntity();
    unit.Set(clip);
    unit.Set<OutOfView>();
  }
  world.GetEntity(1).Dispose();  // the last one takes its place in the set
  // All the events lie at 0.5 and fall into this one run. Walking the set as it is stored would
  // now give "second" before "first".
  system->Run(0.6f);
  EXPECT_EQ(receiver.told, "first second ");
}

TEST_F(SpriteAnimationTest, AReceiverMayBeginTheSameClipAnew) {
  const auto system = Norvec::Make<NoRenderAnimationSystem>(world);
  const Entity unit = world.CreateEntity();
  unit.Set(Clip("attack"));
  unit.Set<OutOfView>();
  receiver.act = [&](SimpleAnimation& next) {
    if (!receiver.told.ends_with("end ")) return;
    // The clip set on the entity itself must win over the one written to next, even though it
    // equals the clip that is just ending.
    unit.Set(Clip("attack"));
    next = Clip("idle");
  };
  system->Run(1);
  EXPECT_EQ(unit.Get<SimpleAnimation>(), Clip("attack"));
  system->Run(0.6f);
  EXPECT_EQ(receiver.told, "hit end hit ");
}

TEST_F(SpriteAnimationTest, AFrameForEachStepShowsIt) {
  const auto system = Norvec::Make<SimpleAnimationSystem>(world, true);
  auto& renderer = Engine::CreateObject("unit").AddComponent<Engine::SpriteRenderer>();
  const Engine::Sprite other;
  const Engine::Sprite* const steps[] = {&sprite, &other};
  SimpleAnimation walk = Clip("run");
  walk.loop = true;
  // Two sprites over two fixed steps make one sprite a step, so a clip time that is off by a
  // little would pick the wrong one.
  walk.length = 2 * Engine::Clock::fixedStep;
  walk.sprites = steps;
  const Entity unit = world.CreateEntity();
  unit.Set(SceneRef<Engine::SpriteRenderer>{&renderer});
  unit.Set(walk);
  const Subscription running = loop.FixedStep.Subscribe([&] { system->Run(Engine::Clock::fixedStep); });
  for (int i = 0; i < 500; ++i) {
    loop.Step(0.02);
    const auto& now = unit.Get<SimpleAnimation>();
    ASSERT_EQ(renderer.sprite, &frameAt(now, now.time)) << "after frame " << i;
  }
}

TEST_F(SpriteAnimationTest, ImagesStandWhereTheirSpritesDoUnlessToldNotTo) {
  sprite.size = {64, 32};
  sprite.pivot = {32, 8};
  const auto system = Norvec::Make<HUDAnimationSystem>(world);
  for (const bool ignorePivots : {false, true}) {
    auto& image = Engine::CreateObject("image").AddComponent<Engine::Image>();
    // The image already has the clip's only sprite, so size and pivot must be set even though the
    // sprite doesn't change.
    image.SetSprite(&sprite);  // as its template has it
    image.GetRect().SetSize({10, 10});
    const Entity entity = world.CreateEntity();
    WrapUIAnimator(entity, image, ignorePivots);
    entity.Set(Clip("idle"));
    system->Run(0.02f);
    EXPECT_EQ(image.GetRect().GetSize(), ignorePivots ? glm::vec2(10, 10) : glm::vec2(64, 32));
    // The pivot is a share of the sprite's size: 32 / 64 = 0.5 and 8 / 32 = 0.25.
    EXPECT_EQ(image.GetRect().GetPivot(), ignorePivots ? glm::vec2(0.5f, 0.5f) : glm::vec2(0.5f, 0.25f));
  }
}

}  // namespace
}  // namespace Systems::Animation
