// Everything that a player sees, hears and touches, together in one small scene. Set KEEP_PICTURE to a file name to
// look at it.

#include <gtest/gtest.h>

#include "engine/Random.h"
#include "engine/audio/Audio.h"
#include "engine/device/Controls.h"
#include "engine/draw/Display.h"
#include "engine/draw/FollowCamera.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Tween.h"
#include "engine/scene/Scene.h"
#include "engine/text/TextRenderer.h"

namespace Engine {
namespace {

constexpr float depthOfGround = 1.414214f;

// Runs where the keys lead it, and sparkles.
class Runner : public Component {
 public:
  void Awake() override { _clip = Assets::load<SpriteClip>("Transitions/Zombie/run"); }
  void Update() override {
    const glm::vec2 way = Controls::Get().GetAxes("MoveHorizontal", "MoveVertical") * 100.f * Clock::deltaTime();
    GetTransform().SetPosition(GetTransform().GetPosition() + glm::vec3(way.x, 0, way.y * depthOfGround));
    GetComponent<SpriteRenderer>()->sprite = _clip->At(static_cast<float>(Clock::time()));
  }

 private:
  std::shared_ptr<const SpriteClip> _clip;

  EDITOR(Runner, Component)
};

struct SmallScene {
  SmallScene() {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Random::seed(7);
    window = std::make_unique<Window>(loop, "Small scene", glm::ivec2(640, 360));
    display = std::make_unique<Display>(loop, *window);

    SceneObject& eye = CreateObject("eye");
    eye.AddComponent<Camera>().background = {0.17f, 0.2f, 0.24f, 1};
    eye.AddComponent<CameraBrain>();
    for (int i = 0; i < 40; ++i) {
      const auto x = static_cast<float>(i * 67 % 300 - 150), y = static_cast<float>(i * 41 % 160 - 80);
      Stand("Transitions/Tomato/idle", x, y);
    }
    SceneObject& runner = Stand("Transitions/Zombie/idle", 0, 0);
    runner.AddComponent<Runner>();
    auto& sparks = runner.AddComponent<ParticleSystem>();
    sparks.clip = &*Keep<SpriteClip>("Effects/Burn/loop");
    sparks.speed = {20, 40};

    SceneObject& following = CreateObject("following");
    auto& camera = following.AddComponent<VirtualCamera>();
    following.transform.SetEulerAngles({45, 0, 0});
    camera.orthographicSize = 90;
    camera.follow = &runner;
    camera.Snap();

    auto& title = CreateObject("title").AddComponent<TextRenderer>();
    title.font = &*Keep<Font>("Fonts/Small");
    title.text = "Run, <color=#ffd040>Quib</color>! Беги! \u8dd1\u5427";
    title.GetTransform().SetEulerAngles({45, 0, 0});
    Tween::Value<float>(&title, 0, 40, 0.5f, [&title](float height) {
      title.GetTransform().SetPosition({0, height, 0});
    });
  }

  template <class T>
  std::shared_ptr<const T> Keep(const char* address) {
    auto asset = Assets::load<T>(address);
    kept.push_back(asset);
    return asset;
  }
  SceneObject& Stand(const char* clip, float x, float y) {
    SceneObject& object = CreateObject(clip);
    object.AddComponent<SpriteRenderer>().sprite = Keep<SpriteClip>(clip)->frames[0];
    object.transform.SetPosition({x, 0, y * depthOfGround});
    object.transform.SetEulerAngles({45, 0, 0});
    return object;
  }

  Loop loop{Loop::Pace::Driven};
  std::unique_ptr<Window> window;
  std::unique_ptr<Display> display;
  Controls controls{loop};
  Audio audio{loop};
  std::vector<std::shared_ptr<const Asset>> kept;
};

std::shared_ptr<Texture> play() {
  SmallScene scene;
  Devices::press(Key::D);
  for (int frame = 0; frame < 45; ++frame) scene.loop.Step();
  EXPECT_NEAR(Scenes::findObject("Transitions/Zombie/idle")->transform.GetPosition().x, 75, 0.01f);
  return scene.display->TakePicture();
}

TEST(SmallScene, LooksTheSameEveryTime) {
  const auto first = play(), second = play();
  EXPECT_TRUE(std::ranges::equal(first->GetPixels(), second->GetPixels()));
  if (const char* file = std::getenv("KEEP_PICTURE")) first->Save(file);
}

}  // namespace
}  // namespace Engine
