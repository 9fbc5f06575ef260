#include <gmock/gmock.h>

#include "../../movement/Field.h"
#include "combat/projectiles/CollisionSystems.h"
#include "combat/projectiles/FinishSystems.h"
#include "data/Cloners.h"
#include "data/EntityExtensions.h"
#include "session/TimerSystems.h"
#include "worlds/InteractionManager.h"

namespace Systems {
namespace {

// A field on which shots fly, without views. Their containers hold one blow each, as those of skills do.
struct ShotsTest : testing::Test {
  ShotsTest() {
    world.SetCopyProcessor<WaitingInteraction>(std::make_shared<WaitingInteractionCopyProcessor>());
    field.systems.push_back(Make<LifetimeSystem>(world));
    field.systems.push_back(Make<ProjectileCollisionResetSystem>(world));
    field.systems.push_back(Make<TargetResetSystem>(world));
    field.systems.push_back(Make<ProjectileFinishSystem>(world));
    field.systems.push_back(Make<ProjectileLossTargetSystem>(world));
    field.systems.push_back(Make<CollisionPassSetupSystem>(world));
    field.systems.push_back(Make<ProjectileCollisionSystem>(world));
    field.AddPlayer({-1000, 0});
  }

  // A unit that stays where it is.
  Entity AddTarget(glm::vec2 place, uint32_t team = TargetType::ENEMY) {
    return field.AddUnit(place, team | TargetType::GROUND, 8, 0);
  }

  Entity Shoot(glm::vec2 place, glm::vec2 velocity, int hits, float cooldown = 0) {
    const Entity shot = world.CreateEntity(), container = world.CreateEntity(), blow = world.CreateEntity();
    shot.Set(Projectile{glm::length(velocity)});
    shot.Set(ProjectileCollision::Get(6, hits, cooldown));
    shot.Set(CollisionPass::Of(glm::length(velocity), Engine::Clock::fixedStep, 0));
    shot.Set(TargetType{TargetType::ENEMY});
    shot.Set(Position::Of(place));
    shot.Set(Velocity{velocity});
    container.Set(PayloadContainer{shot});
    world.Publish(Messages::WaitingMessage{{}, container, InteractionStep::Finished});
    blow.Set(Damage{10});
    blow.Set(Payload{container});
    return shot;
  }

  // Whom each released blow was for, in order.
  std::vector<Entity> Hits() const {
    std::vector<Entity> hits;
    for (const Entity blow : _blows->GetEntities()) {
      const Entity container = blow.Get<Payload>().owner;
      if (!container.IsEnabled<WaitingInteraction>()) hits.push_back(GetOrDefault<Target>(container).value);
    }
    std::ranges::sort(hits);
    return hits;
  }

  Field field;
  World& world = field.world;
  Managers::InteractionManager interactions{world};

 private:
  std::unique_ptr<EntitySet> _blows = world.GetEntities().With<Damage, Payload>().AsSet();
};

TEST_F(ShotsTest, AProjectileHitsThoseInItsWayUntilItIsUsedUp) {
  const Entity first = AddTarget({40, 0}), second = AddTarget({80, 5}), third = AddTarget({120, 0});
  AddTarget({60, 0}, TargetType::PLAYER), AddTarget({60, 40});
  const Entity shot = Shoot({0, 0}, {200, 0}, 2);
  field.Live(0.2f);
  EXPECT_THAT(Hits(), testing::ElementsAre(first));
  EXPECT_FALSE(shot.Has<Disposing>());
  field.Live(0.5f);
  EXPECT_THAT(Hits(), testing::ElementsAre(first, second));
  EXPECT_TRUE(shot.Has<Disposing>());
  EXPECT_FALSE(third.Has<Disposing>());
}

}  // namespace
}  // namespace Systems
