#include "data/Catalogue.h"

#include <gtest/gtest.h>

#include "ecs/System.h"

namespace Data {
namespace {

using namespace Components;

TEST(Catalogue, TwinsHaveTheSameFields) {
  static_assert(Engine::sameFields<Cooldown, Lifetime>() && Engine::sameFields<Cooling, Expiring>());
  static_assert(Engine::sameFields<Heal, Coins>() && Engine::sameFields<Components::Drops::Shop, Treasure>());
  static_assert(Engine::sameFields<Radius, RangeLimit>());
}

TEST(TargetType, TellsSidesAndMovesApart) {
  const TargetType groundPlayer{TargetType::PLAYER | TargetType::GROUND};
  EXPECT_EQ(groundPlayer.OppositeTeam(true).value, TargetType::ENEMY);
  EXPECT_EQ(groundPlayer.OppositeTeam(false).value, TargetType::ENEMY | TargetType::GROUND);
  EXPECT_EQ(groundPlayer.Opposite().value, TargetType::ENEMY | TargetType::FLYING);
  const TargetType enemy{TargetType::ENEMY}, any{TargetType::ANY_TEAM}, none{TargetType::NONE};
  EXPECT_TRUE(enemy.MatchTeam(any) && none.MatchTeam(enemy));
  EXPECT_FALSE(enemy.MatchTeam(TargetType::PLAYER) || any.MatchTeam(enemy));
  EXPECT_EQ((TargetType{TargetType::ANY_OBSTACLE | 1u << 20}.SplitRaw()),
            (std::vector{TargetType::GROUND, TargetType::FLYING}));
}

TEST(Keys, TellUnitsApartByWhatCounts) {
  Norvec::World world;
  const auto sides = world.GetEntities().AsMultiMap<TargetType>();
  const auto places = world.GetEntities().AsMultiMap<Position>();
  const auto row = world.GetEntities().AsSortedSet<Position>();
  for (const float x : {3.f, 1.f, 3.f}) {
    const Entity unit = world.CreateEntity();
    unit.Set(TargetType{TargetType::ENEMY});
    unit.Set(Position::Of({x, 0}, static_cast<float>(unit.EntityId)));
  }
  EXPECT_EQ(sides->Count({TargetType::ENEMY}), 3);
  EXPECT_EQ(places->Count({{3, 0}}), 2) << "wherever they were, and however high";
  EXPECT_EQ(row->GetEntities()[0], world.GetEntity(2));
  EXPECT_TRUE(MovementTarget::Point({1, 2}) == (MovementTarget{false, world.GetEntity(1), glm::vec2(1, 2)}));
}

TEST(Projectiles, ClonesHaveHitSetsOfTheirOwn) {
  Norvec::World world;
  const Entity target = world.CreateEntity();
  ProjectileCollision shot = ProjectileCollision::Get(4, 3, 0);
  AffectedTargets area = AffectedTargets::Get();
  const ProjectileCollision sharing = shot;
  const AffectedTargets clonedArea = area.Clone(), sharedArea = area;
  shot.collided.Add(target);
  area.set.Add(target);
  EXPECT_FALSE(area.set.Add(target));
  EXPECT_EQ(sharing.collided.Count(), 1);
  EXPECT_EQ(shot.Clone().collided.Count(), 0);
  EXPECT_EQ(sharedArea.set.Count(), 1);
  EXPECT_EQ(clonedArea.set.Count(), 0);
}

TEST(CollisionPass, SkipsOnlyStepsThatCanHitNobody) {
  EXPECT_EQ(CollisionPass::Of(100, 0.02f, 20).PassFrames(), 4);
  EXPECT_EQ(CollisionPass::Of(100, 0.02f, 5).PassFrames(), 2);
  EXPECT_EQ(CollisionPass::Of(1000, 0.02f, 20).PassFrames(), 0);
  EXPECT_EQ(CollisionPass::Of(0, 0.02f, 20).PassFrames(), 0);
}

TEST(Bounce, KnowsItsLastOne) {
  EXPECT_FALSE((Bounce{100, -1}.LastBounce()));
  EXPECT_TRUE((Bounce{0, 0}.LastBounce()));
  EXPECT_FALSE((Bounce{2, 3}.LastBounce()));
}

TEST(SharedStates, LiveAsLongAsOneIsLeft) {
  Norvec::World world;
  const Entity unit = world.CreateEntity();
  using Delays = Shared::Shared<int, float>;
  Delays::Set(unit, 4, 1.5f);
  Delays::Set(unit, 2, 2.5f);
  Delays::Set(unit, 4, 3.f);
  EXPECT_EQ(*Delays::TryGet(unit, 4), 3.f);
  EXPECT_EQ(Delays::TryGet(unit, 9), nullptr);
  Delays::Remove(unit, 4);
  EXPECT_TRUE(Delays::HasEntries(unit));
  Delays::Remove(unit, 2);
  EXPECT_FALSE(unit.Has<Delays>());
}

TEST(Interaction, IdsFollowThoseReadFromASave) {
  const int first = Interaction::Next().id;
  Interaction::ContinueAfter(first + 500);
  EXPECT_EQ(Interaction::Next().id, first + 501);
  Interaction::ContinueAfter(first);
  EXPECT_EQ(Interaction::Next().id, first + 502);
}

}  // namespace
}  // namespace Data
