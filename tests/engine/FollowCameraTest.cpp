#include "engine/draw/FollowCamera.h"

#include <gtest/gtest.h>

#include "engine/device/Screen.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"

namespace Engine {
namespace {

struct FollowCameraTest : testing::Test {
  FollowCameraTest() {
    Screen::setWindowed({1600, 900});
    SceneObject& eye = CreateObject("eye");
    camera = &eye.AddComponent<Camera>();
    brain = &eye.AddComponent<CameraBrain>();
    target = &CreateObject("target");
    first = &add("first", 100);
    first->follow = target;
  }
  ~FollowCameraTest() override { Screen::setWindowed({1280, 720}); }

  VirtualCamera& add(const char* name, float size) {
    auto& made = CreateObject(name).AddComponent<VirtualCamera>();
    made.orthographicSize = size;
    return made;
  }
  void step(int frames) {
    for (int frame = 0; frame < frames; ++frame) loop.Step();
  }

  Loop loop{Loop::Pace::Driven};
  Camera* camera;
  CameraBrain* brain;
  SceneObject* target;
  VirtualCamera* first;
};

TEST_F(FollowCameraTest, FollowsOutOfItsDeadZone) {
  first->deadZone = {0.2f, 0.2f};  // 32 units to each side, 20 up and down
  first->GetTransform().SetPosition({0, 0, -300});
  target->transform.SetPosition({30, -25, 0});
  step(1);
  EXPECT_EQ(camera->GetTransform().GetPosition(), glm::vec3(0, -5, -300));
  first->Snap();
  step(1);
  EXPECT_EQ(camera->GetTransform().GetPosition(), glm::vec3(30, -25, -300));
}

TEST_F(FollowCameraTest, BlendsToAnotherCameraAndBackWhileTheGameStandsStill) {
  brain->defaultBlend = 1;
  brain->customBlends = {{"second", "first", 0}, {"**ANY CAMERA**", "third", 0.5f}};
  EXPECT_EQ(brain->GetBlendTime("first", "third"), 0.5f);
  step(1);
  Clock::setTimeScale(0);
  VirtualCamera& second = add("second", 200);
  step(30);
  EXPECT_EQ(brain->GetLive(), &second);
  EXPECT_NEAR(camera->orthographicSize, 150, 1e-3f);
  step(31);
  EXPECT_EQ(camera->orthographicSize, 200);
  EXPECT_FALSE(brain->IsBlending());
  Destroy(second.GetObject());
  step(1);
  EXPECT_EQ(camera->orthographicSize, 100);
}

TEST_F(FollowCameraTest, ShakesAndRests) {
  first->amplitudeGain = 4;
  first->frequencyGain = 10;
  float farthest = 0;
  for (int frame = 0; frame < 30; ++frame) {
    step(1);
    farthest = std::max(farthest, std::abs(camera->GetTransform().GetPosition().x));
  }
  EXPECT_GT(farthest, 0.5f);
  EXPECT_LE(farthest, 4);
  first->amplitudeGain = 0;
  step(1);
  EXPECT_EQ(camera->GetTransform().GetPosition().x, 0);
}

}  // namespace
}  // namespace Engine
