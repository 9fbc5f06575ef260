#include "views/marks/Gradients.h"

#include <gtest/gtest.h>

#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"

namespace Systems {
namespace {

struct GradientsTest : testing::Test {
  GradientsTest() {
    world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
    world.Set(TimeComponent{});
    hits = Make<DamageHitSystem>(world);
    colours = Make<GradientShaderSystem>(world);
    unit = world.CreateEntity();
    unit.Set(SceneRef<Engine::SpriteRenderer>{&picture});
    unit.SetDisabled(DamageAccumulator{});
  }

  Entity BeginStatus(GradientTex tint) {
    const Entity status = world.CreateEntity();
    status.Set(Owner{unit});
    status.Set(Messages::StartGradientMessage{status, world.Get<TimeComponent>().time, tint});
    return status;
  }
  void Hurt() {
    unit.Enable<DamageAccumulator>();
    hits->Run(Engine::Clock::fixedStep);
    unit.Disable<DamageAccumulator>();
  }
  void Pass(float seconds) {
    auto& time = world.Get<TimeComponent>().time;
    time.Set(time + seconds);
    colours->Run(seconds);
  }
  std::string Shown() const {
    return unit.IsEnabled<Gradient>() ? std::string(Engine::enumName(unit.Get<Gradient>().tex)) : "";
  }

  Engine::Loop loop{Engine::Loop::Pace::Driven};
  Engine::SpriteRenderer& picture = Engine::CreateObject("unit").AddComponent<Engine::SpriteRenderer>();
  Norvec::World world;
  std::unique_ptr<DamageHitSystem> hits;
  std::unique_ptr<GradientShaderSystem> colours;
  Entity unit;
};

TEST_F(GradientsTest, AFlashIsSeenAtOnceAndEndsInTimeHoweverManyHitsFollow) {
  Hurt();
  Pass(0.02f);
  EXPECT_GT(picture.gradientAmount, 0.1f);
  const Engine::Texture* strong = picture.gradientMap;
  Pass(0.13f);
  EXPECT_NEAR(picture.gradientAmount, 1, 1e-4f);
  Hurt();
  Pass(0.16f);
  EXPECT_EQ(Shown(), "");
  EXPECT_EQ(picture.gradientAmount, 0);

  Hurt();
  Pass(0.02f);
  EXPECT_NE(picture.gradientMap, strong) << "soon after a strong flash, others are paler";
  Pass(3);
  Hurt();
  Pass(0.02f);
  EXPECT_EQ(picture.gradientMap, strong);

  Pass(1);
  unit.Set<NotBlinkOnHits>();
  Hurt();
  EXPECT_EQ(Shown(), "");
}

TEST_F(GradientsTest, TintsComeBackWhenWhatCoveredThemIsOver) {
  const Entity slow = BeginStatus(GradientTex::Slow);
  Pass(0.1f);
  const Entity haste = BeginStatus(GradientTex::Haste);
  Pass(0.1f);
  EXPECT_EQ(Shown(), "Haste");
  Hurt();
  Pass(0.1f);
  EXPECT_EQ(Shown(), "GetHit");
  const Entity shield = BeginStatus(GradientTex::Shield);
  Pass(0.1f);
  EXPECT_EQ(Shown(), "GetHit") << "a flash isn't cut short";
  Pass(0.2f);
  EXPECT_EQ(Shown(), "Shield");
  haste.Dispose();  // while covered
  shield.Set<Disposing>();
  Pass(0.1f);
  EXPECT_EQ(Shown(), "Slow");
  slow.Dispose();
  Pass(0.1f);
  EXPECT_EQ(Shown(), "");
}

TEST_F(GradientsTest, AStatusCanEndItsTintBeforeItIsOver) {
  const auto end = [](Entity status) { status.Set(Messages::StartGradientMessage{status, 0, GradientTex::None}); };
  const Entity first = BeginStatus(GradientTex::Slow), second = BeginStatus(GradientTex::Slow);
  Pass(0.1f);
  end(second);
  Pass(0.1f);
  EXPECT_EQ(unit.Get<Gradient>().source, first);
  Hurt();
  end(first);
  Pass(0.1f);
  EXPECT_EQ(Shown(), "GetHit");
  Pass(0.3f);
  EXPECT_EQ(Shown(), "");
}

TEST_F(GradientsTest, OfTintsThatBeginTogetherTheLaterOneShowsAndTheOthersWait) {
  const Entity slow = BeginStatus(GradientTex::Slow), haste = BeginStatus(GradientTex::Haste);
  const Entity shield = BeginStatus(GradientTex::Shield);
  slow.Set<Disposing>();  // before anybody has seen it
  Pass(0.02f);
  EXPECT_EQ(Shown(), "Shield");
  shield.Dispose();
  Pass(0.02f);
  EXPECT_EQ(Shown(), "Haste");
  haste.Dispose();
  Pass(0.02f);
  EXPECT_EQ(Shown(), "");
}

}  // namespace
}  // namespace Systems
