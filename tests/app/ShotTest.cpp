#include <gtest/gtest.h>

#include "Program.h"
#include "assets/EntityFacade.h"
#include "data/Projectiles.h"

namespace App {
namespace {

using namespace Data;
using namespace Data::Components;
namespace EntityFacade = DataAccess::EntityFacade;

// From the launch to the hit, with the view that belongs to it.
TEST(Shot, LeavesItsThrowerFliesAndDelivers) {
  Program program;
  Norvec::World& world = program.GetGame();
  const auto players = world.GetEntities().With<PlayerComponent, Position>().AsSet();
  int hits = 0;
  const auto hit = world.Subscribe<Messages::ProjectileHitMessage>([&](const auto&) { ++hits; });
  const Entity player = players->GetEntities()[0];
  const glm::vec2 start = player.Get<Position>().value;
  world.Publish(Messages::UnitSpawningMessage{.position = start + glm::vec2(100, 0),
                                              .id = Database::Unit::Require("Tomato").GetId(),
                                              .targetType = {TargetType::ENEMY},
                                              .immediate = true});
  program.Step(0.2f);

  const Entity shot = EntityFacade::GetProjectile(world, "pebble");
  shot.Set(Source{player});
  shot.Set(TargetType{TargetType::ENEMY});
  shot.Set(Direction{{1, 0}});
  shot.Set(Position::Of(start));
  shot.Remove<AcceptsModifications>();
  program.Step(0.1f);
  const float flown = shot.Get<Position>().value.x - start.x;
  EXPECT_GT(flown, 20);
  EXPECT_LT(flown, 60);
  EXPECT_TRUE(shot.Get<ScenoComponent>().object->IsActiveInHierarchy());
  EXPECT_EQ(hits, 0);
  program.Step(0.5f);
  EXPECT_EQ(hits, 1);
  EXPECT_FALSE(shot.IsAlive());
}

}  // namespace
}  // namespace App
