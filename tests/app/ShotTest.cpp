// Shots with the views that belong to them, in a run.

#include <gtest/gtest.h>

#include "Program.h"
#include "assets/ContainerManager.h"
#include "assets/EntityFacade.h"
#include "data/Damage.h"
#include "data/Projectiles.h"
#include "data/SceneLinks.h"
#include "database/Kinds.h"
#include "engine/draw/SpriteRenderer.h"

namespace App {
namespace {

using namespace Data;
using namespace Data::Components;
namespace EntityFacade = DataAccess::EntityFacade;

struct ShotTest : testing::Test {
  ShotTest() {
    const auto players = world.GetEntities().With<PlayerComponent, Position>().AsSet();
    player = players->GetEntities()[0];
    start = player.Get<Position>().value;
    player.Set<Busy>();  // its own skills are silent
    const auto spawned = world.Subscribe<Messages::UnitSpawnedMessage>([this](const auto& m) { enemy = m.entity; });
    world.Publish(Messages::UnitSpawningMessage{.position = start + glm::vec2(100, 0),
                                                .id = Database::Unit::Require("FridgeMan").GetId(),
                                                .targetType = {TargetType::ENEMY},
                                                .immediate = true});
    program.Step(0.2f);
  }
  // To the right, where the enemy comes from.
  Entity Shoot(const char* row) {
    const Entity shot = EntityFacade::GetProjectile(world, row);
    shot.Set(Source{player});
    shot.Set(CreatedBy{player});
    shot.Set(TargetType{TargetType::ENEMY});
    shot.Set(Direction{{1, 0}});
    shot.Set(Position::Of(start));
    shot.Set(Attack{5});
    shot.Remove<AcceptsModifications>();
    return shot;
  }

  Program program;
  Norvec::World& world = program.GetGame();
  Entity player, enemy;
  glm::vec2 start;
};

TEST_F(ShotTest, LeavesItsThrowerFliesAndHurts) {
  const Entity shot = Shoot("spit");
  int hits = 0;
  const auto hit =
      world.Subscribe<Messages::ProjectileHitMessage>([&](const auto& message) { hits += message.entity == shot; });
  program.Step(0.1f);
  const float flown = shot.Get<Position>().value.x - start.x;
  EXPECT_GT(flown, 20);
  EXPECT_LT(flown, 60);
  EXPECT_TRUE(shot.Get<ScenoComponent>().object->IsActiveInHierarchy());
  EXPECT_EQ(hits, 0);
  program.Step(0.5f);
  EXPECT_EQ(hits, 1);
  EXPECT_FALSE(shot.IsAlive());
  EXPECT_EQ(enemy.Get<Health>().current, enemy.Get<Health>().max - 2);  // 5, and 3 for armour
}

TEST_F(ShotTest, AMeteoriteFallsOnItsShadow) {
  const Entity shot = Shoot("meteor");
  shot.Remove<Direction>();
  shot.Set(Position::Of(start, 480));
  shot.Set(Data::Components::CameraShake{1, 1, 0.1f});
  int shakes = 0;
  const auto shaken = world.Subscribe<Messages::CameraShakeMessage>([&](const auto&) { ++shakes; });
  const auto onScreen = [&](const char* part) {  // upwards from where it will land
    const glm::vec3 place = shot.Get<ScenoComponent>().object->Find(part).transform.GetPosition();
    return (place.y + place.z) * Const::UnZStretch - start.y;
  };
  program.Step(0.1f);
  EXPECT_GT(onScreen("body"), 100);
  EXPECT_NEAR(onScreen("shadow"), 0, 1);
  program.Step(0.7f);
  EXPECT_NEAR(onScreen("body"), 20, 15);
  EXPECT_NEAR(onScreen("shadow"), 0, 1);
  EXPECT_EQ(shakes, 0);
  program.Step(0.3f);
  EXPECT_FALSE(shot.IsAlive());
  EXPECT_EQ(shakes, 1);
}

// The picture leaves its owner in a spiral, though the shot is on its circle at once.
TEST_F(ShotTest, ASatelliteLooksWhereItFlies) {
  const Entity shot = Shoot("comet");
  shot.Set(MovementTarget::Unit(player, start));
  program.Step(0.06f);
  const auto drawn = [&] {
    const glm::vec3 place = shot.Get<ScenoComponent>().object->transform.GetPosition();
    return glm::vec2(place.x, place.z * Const::UnZStretch);
  };
  EXPECT_LT(glm::distance(drawn(), start), 30);
  for (int i = 0; i < 12; ++i) {
    const glm::vec2 before = drawn();
    program.Step(0.04f);
    const glm::vec2 way = glm::normalize(drawn() - before);
    const float angle =
        glm::radians(shot.Get<SceneRef<Engine::SpriteRenderer>>().component->GetTransform().GetLocalEulerAngles().z);
    EXPECT_GT(glm::dot(way, {std::cos(angle), std::sin(angle)}), 0.8f) << i;
  }
  EXPECT_NEAR(glm::distance(drawn(), start), 66, 3);
}

TEST_F(ShotTest, ABeamReachesFromItsHoldersRimToItsEnd) {
  const Entity beam = Shoot("warning ray");
  beam.Set(Projectile{300});
  beam.Set(ProjectileCollision::Get(5, 0, 0.2f));
  beam.Set(Lifetime{5});
  beam.Set(Expiring{});
  program.Step(0.6f);
  const auto hidden = [&] {  // of the way from its holder's middle
    return beam.Get<Position>().value.x - player.Get<Position>().value.x -
           beam.Get<SceneRef<Engine::SpriteRenderer>>().component->size.x;
  };
  EXPECT_GT(beam.Get<Position>().value.x - player.Get<Position>().value.x, 100);
  EXPECT_NEAR(hidden(), player.Get<RVOAgent>().radius, 1);
  EXPECT_LE(enemy.Get<Health>().current, enemy.Get<Health>().max - 4);  // again and again
  beam.Set(PreparationType::Ray);
  program.Step(0.04f);
  EXPECT_NEAR(hidden(), 0, 1) << "a warning lies under whom it warns of";
}

TEST_F(ShotTest, TheWayOfAChargeIsMarkedAsWideAsItHurts) {
  const float own = player.Get<RVOAgent>().radius;
  int chargers = 0;
  Database::Unit::ForEachEntity([&](const Database::Unit& unit) {
    for (const Database::Skill* skill : unit.skills().value_or(std::vector<Database::Skill*>())) {
      if (skill->mechanic() != Global::Skills::Mechanic::Charge || !skill->preparation()) continue;
      const std::string& way = *Database::Projectile::Require(*skill->preparation()->link()).address();
      const auto& clips = DataAccess::AssetContainers::ContainerManager::ProjectileTransitions().GetContainer(way);
      EXPECT_NEAR(clips.Get("start").sprites[0]->size.y / 2, unit.radiusWeak() + own, 2)
          << unit.name() << ", " << skill->name();
      ++chargers;
    }
  });
  EXPECT_GT(chargers, 10);
}

}  // namespace
}  // namespace App
