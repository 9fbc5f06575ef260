#include <gtest/gtest.h>

#include "data/EntityExtensions.h"
#include "engine/loop/Loop.h"
#include "views/AnimationSystems.h"

namespace Systems::Animation {
namespace {

TEST(InterfaceAnimation, GivesImagesThePlaceOfTheirSpritesUnlessToldNotTo) {
  Engine::Loop loop(Engine::Loop::Pace::Driven);
  World world;
  world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
  Engine::Sprite sprite;
  sprite.size = {64, 32};
  sprite.pivot = {32, 8};
  const Engine::Sprite* const frames[] = {&sprite};
  const auto system = Norvec::Make<HUDAnimationSystem>(world);
  for (const bool ignorePivots : {false, true}) {
    auto& image = Engine::CreateObject("image").AddComponent<Engine::Image>();
    image.GetRect().SetSize({10, 10});
    const Entity entity = world.CreateEntity();
    WrapUIAnimator(entity, image, ignorePivots);
    entity.Set(SimpleAnimation{.key = 1, .loop = true, .length = 0.02f, .sprites = frames});
    system->Run(0.02f);
    EXPECT_EQ(image.GetSprite(), &sprite);
    EXPECT_EQ(image.GetRect().GetSize(), ignorePivots ? glm::vec2(10, 10) : glm::vec2(64, 32));
    EXPECT_EQ(image.GetRect().GetPivot(), ignorePivots ? glm::vec2(0.5f, 0.5f) : glm::vec2(0.5f, 0.25f));
  }
}

}  // namespace
}  // namespace Systems::Animation
