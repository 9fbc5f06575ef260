#include "views/CursorFeedback.h"

#include <gtest/gtest.h>

#include "data/Messages.h"
#include "engine/draw/Camera.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Layers.h"
#include "engine/shape/Collider.h"
#include "views/hosts/EcsEntity.h"
#include "worlds/WorldManager.h"

namespace Systems {
namespace {

using Global::UI::CursorType;

// In the middle of the picture.
class Pointer final : public Engine::Component, public ICursor {
 public:
  CursorType GetCursorType() const override { return type; }
  void SetCursorType(CursorType value) override { type = value; }
  glm::vec3 GetPosition() const override { return {0, 0, 0}; }
  void SetPosition(glm::vec3) override {}
  glm::vec3 GetViewportPosition() const override { return {0.5f, 0.5f, 0}; }
  void SetViewportPosition(glm::vec3) override {}
  CursorType type = CursorType::Crosshair;
  EDITOR(Pointer, Component)
};

struct InputSlot final : Managers::WorldManager {
  InputSlot() : WorldManager(Worlds::INPUT) { Create(); }
  void ConstructSingletons() override {}
};

struct CursorFeedbackTest : testing::Test {
  CursorFeedbackTest() {
    Engine::SceneObject& camera = Engine::CreateObject("camera");
    camera.AddComponent<Engine::Camera>();
    camera.transform.SetEulerAngles({45, 0, 0});
    camera.transform.SetPosition({0, 300, -300});
    input.GetWorld()->CreateEntity().Set(Components::Input::Cursor{&pointer});
  }

  Entity Place(glm::vec2 place, float radius) {
    Engine::SceneObject& object = Engine::CreateObject("unit");
    object.layer = Engine::Layers::number("Units");
    object.transform.SetPosition(toWorld(place));
    object.AddComponent<Engine::SphereCollider>().SetRadius(radius);
    const Entity unit = world.CreateEntity();
    object.AddComponent<ScenoComponents::EcsEntity>().SetEntity(unit);
    unit.Set(Position::Of(place));
    unit.Set(RVOAgent{.radius = radius});
    return unit;
  }

  Engine::Loop loop{Engine::Loop::Pace::Driven};
  InputSlot input;
  Norvec::World world;
  Pointer& pointer = Engine::CreateObject("pointer").AddComponent<Pointer>();
};

TEST_F(CursorFeedbackTest, ACrosshairGrowsOverCrowdsButNotOverThePlayer) {
  const auto system = Make<CursorEnlargeSystem>(*input.GetWorld());
  const auto sizeAfter = [&](float seconds) {
    for (float left = seconds; left > 0; left -= 0.02f) system->Run(0.02f);
    return pointer.GetTransform().GetLocalScale().x;
  };
  for (int i = 0; i < 5; ++i) Place({i - 2, -7}, 6);
  EXPECT_EQ(sizeAfter(0.4f), 1) << "five small ones cover too little";
  for (int i = 0; i < 3; ++i) Place({i - 2, -9}, 6);
  EXPECT_EQ(sizeAfter(0.4f), 2);
  pointer.type = CursorType::Pointer;
  EXPECT_EQ(sizeAfter(0.02f), 1);
  pointer.type = CursorType::Crosshair;
  EXPECT_EQ(sizeAfter(0.4f), 2);
  Place({0, -7}, 6).Set(PlayerComponent{});
  EXPECT_EQ(sizeAfter(0.4f), 1);
}

TEST_F(CursorFeedbackTest, TheCreatureHearsOnceThatTheCursorComesAndGoes) {
  std::string heard;
  const auto entering = world.Subscribe<Messages::EnterUnitMessage>([&](const auto&) { heard += '+'; });
  const auto leaving = world.Subscribe<Messages::ExitUnitMessage>([&](const auto&) { heard += '-'; });
  const auto system = Make<UnderCursorSystem>(world);
  const Entity player = Place({0, 0}, 10);
  player.Set(PlayerComponent{});
  for (const float y : {40.f, 2.f, 1.f, -40.f, -41.f}) {
    player.Set(Position::Of({0, y}));
    system->Run(0.02f);
  }
  EXPECT_EQ(heard, "+-");
}

}  // namespace
}  // namespace Systems
