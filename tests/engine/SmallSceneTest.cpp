// Everything that a player sees, hears and touches, together in one small scene: a key walks a zombie up to some
// tomatoes, it groans, and they jump. Set KEEP_PICTURE to a file name to look at it.

#include <gtest/gtest.h>

#include <numbers>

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
#include "engine/scene/Template.h"

namespace Engine {
namespace {

constexpr float depthOfGround = 1.414214f;

// The sprite stands on its own object above the shadow, so that it can jump.
SceneObject& stand(const char* creature, glm::vec2 place, bool looksLeft) {
  SceneObject& object = CreateObject(creature);
  object.transform.SetPosition({place.x, 0, place.y * depthOfGround});
  SceneObject& body = CreateObject("body", &object);
  body.transform.SetLocalEulerAngles({45, 0, 0});
  auto& renderer = body.AddComponent<SpriteRenderer>();
  renderer.sprite = Assets::load<SpriteClip>(fmt::format("Transitions/{}/idle", creature))->frames[0];
  renderer.flipX = looksLeft;
  SceneObject& shadow = CreateObject("shadow", &object);
  shadow.transform.SetLocalEulerAngles({90, 0, 0});
  shadow.transform.SetLocalScale({1, depthOfGround, 1});
  shadow.AddComponent<SpriteRenderer>().sprite = Assets::load<Sprite>("Units/Shadows/S2").get();
  return object;
}

SceneObject& markWith(std::string_view sprite, SceneObject& on, float height) {
  SceneObject& sign = CreateObject("sign", &on);
  sign.AddComponent<SpriteRenderer>().sprite = Assets::load<Sprite>(sprite).get();
  sign.transform.SetLocalPosition({0, height, 0});
  sign.transform.SetLocalEulerAngles({45, 0, 0});
  return sign;
}

class Zombie : public Component {
 public:
  std::shared_ptr<Voice> groan;

  void Update() override {
    const glm::vec2 way = Controls::Get().GetAxes("MoveHorizontal", "MoveVertical") * 100.f * Clock::deltaTime();
    GetTransform().SetPosition(GetTransform().GetPosition() + glm::vec3(way.x, 0, way.y * depthOfGround));
    GetObject().Find("body").GetComponent<SpriteRenderer>().sprite =
        Assets::load<SpriteClip>("Transitions/Zombie/run")->At(static_cast<float>(Clock::time()));
    if (!groan && GetTransform().GetPosition().x >= -25) Groan();
  }

 private:
  // A star shines over it as long as it is heard.
  void Groan() {
    groan = Audio::Get().Play("groan");
    const Ref<SceneObject> sign = &markWith("UI/Kit/star", GetObject(), 36);
    _silence = groan->Finished.Subscribe([sign] { Destroy(*sign); });
    float seconds = 0.3f;
    for (const SceneObject* object : Scenes::active().GetRoots()) {
      if (object->name != "Tomato") continue;
      const Ref<SceneObject> body = &object->Find("body");
      Tween::Value<float>(body, 0, std::numbers::pi_v<float>, seconds += 0.03f, [body](float turn) {
        body->transform.SetLocalPosition({0, 16 * std::sin(turn), 0});
      });
    }
  }

  Subscription _silence;

  EDITOR(Zombie, Component)
};

struct SmallScene {
  SmallScene() {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Random::seed(7);
    window = std::make_unique<Window>(loop, "Small scene", glm::ivec2(640, 360));
    display = std::make_unique<Display>(loop, *window);

    SceneObject& map = Instantiate(Assets::load<Template>("Maps/Laboratory")->GetOriginal(),
                                   {-1020, 0, 733 * depthOfGround}, rotationOf({90, 0, 0}));
    map.transform.SetLocalScale({1, depthOfGround, 1});
    for (float turn = -2.5f; turn < 2.6f; turn += 0.5f)  // a ring that is open to the left
      stand("Tomato", {90 * std::cos(turn), 45 * std::sin(turn)}, std::cos(turn) > 0);
    zombie = &stand("Zombie", {-75, 0}, false).AddComponent<Zombie>();
    auto& sparks = zombie->GetObject().AddComponent<ParticleSystem>();
    sparks.clip = Assets::load<SpriteClip>("Effects/Burn/loop").get();
    sparks.speed = {20, 40};

    SceneObject& eye = CreateObject("eye");
    eye.AddComponent<Camera>();
    eye.AddComponent<CameraBrain>();
    SceneObject& following = CreateObject("following");
    following.transform.SetEulerAngles({45, 0, 0});
    auto& camera = following.AddComponent<VirtualCamera>();
    camera.orthographicSize = 90;
    camera.follow = &zombie->GetObject();
    camera.Snap();
  }
  void Step(int frames) {
    for (int i = 0; i < frames; ++i) loop.Step();
  }

  Loop loop{Loop::Pace::Driven};
  std::unique_ptr<Window> window;
  std::unique_ptr<Display> display;
  Controls controls{loop};
  Audio audio{loop};
  Ref<Zombie> zombie;
};

std::shared_ptr<Texture> play() {
  SmallScene scene;
  Devices::press(Key::D);
  scene.Step(45);
  const Zombie& zombie = *scene.zombie;
  EXPECT_NEAR(zombie.GetTransform().GetPosition().x, 0, 0.01f);
  EXPECT_TRUE(zombie.groan && zombie.groan->IsPlaying());
  EXPECT_TRUE(zombie.GetObject().TryFind("sign"));
  const auto picture = scene.display->TakePicture();
  // It began in frame 30, and is heard whether there is a device or not.
  const auto end = 30 + static_cast<int>(std::ceil(zombie.groan->GetLength() * 60));
  scene.Step(end - 1 - 45);
  EXPECT_TRUE(zombie.groan->IsPlaying());
  scene.Step(1);
  EXPECT_FALSE(zombie.groan->IsPlaying());
  EXPECT_FALSE(zombie.GetObject().TryFind("sign"));
  return picture;
}

TEST(SmallScene, LooksTheSameEveryTime) {
  const auto first = play(), second = play();
  EXPECT_TRUE(std::ranges::equal(first->GetPixels(), second->GetPixels()));
  if (const char* file = std::getenv("KEEP_PICTURE")) first->Save(file);
}

}  // namespace
}  // namespace Engine
