#include "views/CameraShake.h"

#include <gtest/gtest.h>

#include "data/Persistence.h"
#include "engine/loop/Loop.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {
namespace {

using namespace Data::Messages;

struct Slot final : Managers::WorldManager {
  explicit Slot(int slot) : WorldManager(slot) {
    Create();
    GetWorld()->Set(Data::Components::Persistence::Settings{});
    Construct();
  }
  void ConstructSingletons() override {}
};

struct CameraShakeTest : testing::Test {
  CameraShakeTest() { camera.GetObject().AddComponent<CameraShake>(), loop.Step(); }
  void Ask(float amplitude, float time) { game.GetWorld()->Publish(CameraShakeMessage{amplitude, 20, time}); }
  // How strongly the camera shakes in the middle of each of the coming half seconds.
  std::vector<float> Watch(int halfSeconds) {
    std::vector<float> seen;
    for (int frame = 0; frame < 30 * halfSeconds; ++frame) {
      loop.Step();
      if (frame % 30 == 15) seen.push_back(camera.amplitudeGain);
    }
    return seen;
  }

  Engine::Loop loop{Engine::Loop::Pace::Driven};
  Slot root{Global::Worlds::ROOT}, input{Global::Worlds::INPUT}, game{Global::Worlds::GAME};
  Engine::VirtualCamera& camera = Engine::CreateObject("camera").AddComponent<Engine::VirtualCamera>();
};

TEST_F(CameraShakeTest, TheStrongestGoesFirst) {
  using Seen = std::vector<float>;
  Ask(2, 1);
  Ask(1, 0.5f);  // over before its turn
  EXPECT_EQ(Watch(3), (Seen{2, 2, 0}));
  Ask(2, 1);
  Ask(1, 2);
  EXPECT_EQ(Watch(5), (Seen{2, 2, 1, 1, 0}));
  Ask(2, 1);
  Ask(3, 0.5f);
  EXPECT_EQ(Watch(3), (Seen{3, 2, 0}));
}

TEST_F(CameraShakeTest, StandsStillInPausesAndForWhoWantsIt) {
  Ask(2, 1);
  EXPECT_EQ(Watch(1).back(), 2);
  input.GetWorld()->Publish(PauseMessage{});
  EXPECT_EQ(Watch(4).back(), 0);
  input.GetWorld()->Publish(ResumeMessage{});
  EXPECT_EQ(Watch(2), (std::vector<float>{2, 0}));
  Ask(2, 9);
  root.GetWorld()->Publish(SetCameraShakeMessage{false});
  Ask(2, 1);
  EXPECT_EQ(camera.amplitudeGain, 0);
}

}  // namespace
}  // namespace ScenoComponents
