// Where things stand in the picture of a run.

#include <gtest/gtest.h>

#include "Program.h"
#include "data/SceneLinks.h"
#include "database/Tables.h"
#include "engine/draw/Camera.h"
#include "session/DropSystems.h"
#include "views/marks/Markers.h"

namespace App {
namespace {

using namespace Data;
using namespace Data::Components;

// Checks where the player and the signs to pickups appear on the screen of a freshly started run.
// Program comes first among the members, because world and player are taken from the run it
// starts.
struct PictureTest : testing::Test {
  Program program;
  Norvec::World& world = program.GetGame();
  const Entity player = world.GetEntities().With<PlayerComponent, Position>().AsSet()->GetEntities()[0];
};

TEST_F(PictureTest, TheCreatureStaysNearItsMiddle) {
  // The second way starts where the first one ended, so the camera is tested on both axes without
  // a reset.
  for (const Engine::Key way : {Engine::Key::D, Engine::Key::W}) {
    Engine::Devices::press(way);
    program.Step(2);
    Engine::Devices::release(way);
    const glm::vec2 place(Engine::Camera::GetMain()->WorldToViewport(toWorld(player.Get<Position>().value)));
    EXPECT_NEAR(place.x, 0.5f, 0.12f);
    EXPECT_NEAR(place.y, 0.5f, 0.12f);
  }
}

TEST_F(PictureTest, ASignLeadsToTheNearestPickupOfItsKind) {
  // The nearest one lies to the right and is created between the two others, so neither the first
  // nor the last made can pass for it.
  for (const float way : {-700, 500, -900})
    Systems::createPickup(world, Database::Drop::Require("Coins"), player.Get<Position>().value + glm::vec2(way, 0));
  program.Step(0.1f);
  std::vector<float> places;
  world.GetEntities().With<Systems::LeadsTo, ScenoComponent>().ForEach([&](Entity sign) {
    if (sign.Get<Systems::LeadsTo>().target.Has<Coins>())
      places.push_back(sign.Get<ScenoComponent>().object->transform.GetPosition().x);
  });
  ASSERT_EQ(places.size(), 1u);
  // On a screen 640 wide this means beyond 576, close to the right edge.
  EXPECT_GT(places[0], 0.9f * static_cast<float>(Engine::Screen::size().x));
}

TEST_F(PictureTest, ASignWithoutAPictureStillPointsToItsPickup) {
  Entity shop = Systems::createPickup(world, Database::Drop::Require("Shop Drop"),
                                      player.Get<Position>().value + glm::vec2(700, 0));
  shop.Get<Drop>().address = "drawn by nobody";
  program.Step(0.1f);
  int signs = 0;
  world.GetEntities().With<Systems::LeadsTo, ScenoComponent>().ForEach([&](Entity sign) {
    if (sign.Get<Systems::LeadsTo>().target != shop) return;
    ++signs;
    const Engine::SceneObject& object = *sign.Get<ScenoComponent>().object;
    EXPECT_FALSE(object.Find("icon").GetComponent<Engine::Image>().IsEnabled());
    EXPECT_NE(object.Find("arrow").GetComponent<Engine::Image>().GetSprite(), nullptr);
  });
  // The checks above run only for a matching sign, so without this count they would pass if there
  // were none.
  EXPECT_EQ(signs, 1);
}

}  // namespace
}  // namespace App
