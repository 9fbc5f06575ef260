#include "save/WorldFormatter.h"

#include <gtest/gtest.h>

#include "data/Catalogue.h"
#include "data/ModifierManager.h"
#include "engine/Log.h"
#include "movement/MotionSystems.h"
#include "movement/PositionSystems.h"

namespace Save {
namespace {

using namespace Data;
using namespace Data::Components;
using Norvec::World;

std::vector<uint8_t> saved(World& world) {
  ValueWriter writer;
  writeWorld(writer, world);
  return std::move(writer.bytes);
}

std::shared_ptr<World> restored(World& world) { return readWorld(saved(world)); }

// The entity with that name.
Entity named(const World& world, std::string_view name) {
  Entity found;
  world.ForEachEntity([&](Entity entity) {
    const auto* own = entity.TryGet<EcsEntityNameComponent>();
    if (own && own->name == name) found = entity;
  });
  return found;
}

Entity create(World& world, const char* name) {
  const Entity entity = world.CreateEntity();
  entity.Set(EcsEntityNameComponent{name});
  return entity;
}

class RestoredWorld : public testing::Test {
 protected:
  World world;
  Engine::LogCapture log;
};

TEST_F(RestoredWorld, HasTheEntitiesAndTheirStates) {
  world.Set(LevelInfo{"one", "3"});
  const Entity first = create(world, "first"), gone = world.CreateEntity(), second = create(world, "second");
  gone.Dispose();
  first.Set(Target{second});
  first.Set<Busy>();
  first.Disable<Busy>();
  first.SetDisabled(Cooldown{2});
  second.Set(Target{first});
  second.Set(Owner{gone});
  second.Disable();
  using Delays = Shared::Shared<Entity, float>;
  Delays::Set(first, second, 1.5f);
  second.Set(Markable<float, Lifetime>{1});
  second.Set(Markable<float, Explosive>{2});
  create(world, "passing").Set<DontSerialize>();

  const auto copy = restored(world);
  const Entity a = named(*copy, "first"), b = named(*copy, "second");
  ASSERT_TRUE(a && b);
  EXPECT_FALSE(named(*copy, "passing"));
  EXPECT_TRUE(copy->Has<Restoring>());
  EXPECT_EQ(copy->Get<LevelInfo>().levelName, "one");
  EXPECT_EQ(a.Get<Target>().value, b);
  EXPECT_EQ(b.Get<Target>().value, a);
  EXPECT_FALSE(b.Get<Owner>().value);
  EXPECT_TRUE(a.Has<Busy>() && !a.IsEnabled<Busy>() && a.Has<Cooldown>() && !a.IsEnabled<Cooldown>());
  EXPECT_EQ(a.Get<Cooldown>().value, 2.f);
  EXPECT_TRUE(a.IsEnabled() && !b.IsEnabled());
  EXPECT_EQ(*Delays::TryGet(a, b), 1.5f);
  EXPECT_EQ((b.Get<Markable<float, Lifetime>>().value), 1);
  EXPECT_EQ((b.Get<Markable<float, Explosive>>().value), 2);
  EXPECT_TRUE(log.lines.empty());
  // Another turn changes nothing but the handles.
  EXPECT_EQ(saved(*copy).size(), saved(*restored(*copy)).size());
}

TEST_F(RestoredWorld, SharesWhatWasShared) {
  const Entity before = create(world, "before"), hidden = create(world, "hidden"), owner = create(world, "owner"),
               off = create(world, "off"), after = create(world, "after");
  world.Set(Lifetime{9});
  owner.Set(Health{5.f});
  for (const Entity entity : {before, off, after}) entity.SetSameAs<Health>(owner);
  off.Disable<Health>();
  hidden.Set<DontSerialize>();
  hidden.Set(Cooldown{3});
  before.SetSameAs<Cooldown>(hidden);
  after.SetSameAs<Cooldown>(hidden);
  after.SetSameAsWorld<Lifetime>();

  const auto copy = restored(world);
  named(*copy, "owner").Get<Health>().current.Set(1);
  for (const char* name : {"before", "off", "after"}) EXPECT_EQ(named(*copy, name).Get<Health>().current, 1.f);
  EXPECT_FALSE(named(*copy, "off").IsEnabled<Health>());
  named(*copy, "before").Get<Cooldown>().value.Set(7);
  EXPECT_EQ(named(*copy, "after").Get<Cooldown>().value, 7.f);
  copy->Get<Lifetime>().value.Set(8);
  EXPECT_EQ(named(*copy, "after").Get<Lifetime>().value, 8.f);
  EXPECT_TRUE(log.lines.empty());
}

TEST_F(RestoredWorld, KeepsModifiersWhoseSourceHasGone) {
  const Entity unit = create(world, "unit"), source = world.CreateEntity();
  unit.Set(Health{10.f});
  modify<&Health::max>(unit, ModifierType::Additive, 3, source);
  source.Dispose();
  const auto copy = restored(world);
  EXPECT_EQ(named(*copy, "unit").Get<Health>().max, 13.f);
}

TEST_F(RestoredWorld, LeavesShotsAsStrongAsTheyWereFired) {
  const Entity skill = create(world, "skill"), shot = create(world, "shot"), later = create(world, "later");
  skill.Set(Attack{10.f});
  modify<&Attack::damage>(skill, ModifierType::Additive, 2, skill);
  shot.Set(skill.Get<Attack>());
  modify<&Attack::damage>(skill, ModifierType::Additive, 3, skill);
  later.Set(skill.Get<Attack>());
  EXPECT_EQ(named(*restored(world), "shot").Get<Attack>().damage, 12.f);
  skill.Dispose();
  const auto copy = restored(world);
  EXPECT_EQ(named(*copy, "shot").Get<Attack>().damage, 12.f);
  EXPECT_EQ(named(*copy, "later").Get<Attack>().damage, 15.f);
}

TEST_F(RestoredWorld, MayHaveHadTypesThatNobodyHolds) {
  const Entity unit = create(world, "unit");
  const auto fromAnotherVersion = [&] {
    std::vector<uint8_t> bytes = saved(world);
    constexpr std::string_view known = "Components.HitBox", other = "Components.HitBag";
    const auto name = std::ranges::search(bytes, known).begin();
    EXPECT_NE(name, bytes.end());
    std::ranges::copy(other, name);
    return bytes;
  };
  unit.Set(HitBox{});
  EXPECT_THROW(readWorld(fromAnotherVersion()), Engine::KeyNotFoundError);
  unit.Remove<HitBox>();
  EXPECT_TRUE(named(*readWorld(fromAnotherVersion()), "unit"));
}

TEST_F(RestoredWorld, TellsWhatViewsMustRebuild) {
  create(world, "unit").Set<IRotatable>({});
  world.Set<IFilterProvider>({});
  const auto copy = restored(world);
  const Entity unit = named(*copy, "unit");
  EXPECT_FALSE(unit.Has<IRotatable>());
  ASSERT_TRUE(unit.Has<RestoreContainer>());
  EXPECT_EQ(unit.Get<RestoreContainer>().unserialized, std::vector{&Norvec::typeOf<IRotatable>()});
  EXPECT_FALSE(copy->Has<IFilterProvider>());
}

// What moves the things that fly, in the order of a step.
struct Flight {
  explicit Flight(World& flown) : world(flown) {
    world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
    Add<Systems::FollowTargetSystem>();
    Add<Systems::VerticalAccelerationSystem>();
    Add<Systems::BounceSystem>();
    Add<Systems::ApplyTrajectorySystem>();
    Add<Systems::ApplyVelocitySystem>();
  }
  template <class System>
  void Add() {
    systems.push_back(Norvec::Make<System>(world));
  }
  // All places, after so many steps.
  std::vector<std::pair<glm::vec2, float>> Run(int steps) {
    for (int i = 0; i < steps; ++i)
      for (const auto& system : systems) system->Run(0.02f);
    std::vector<std::pair<glm::vec2, float>> places;
    world.ForEachEntity([&](Entity entity) {
      if (const auto* position = entity.TryGet<Position>()) places.emplace_back(position->value, position->height);
    });
    return places;
  }

  World& world;
  std::vector<std::unique_ptr<Norvec::ISystem>> systems;
};

TEST_F(RestoredWorld, GoesOnAsTheOriginal) {
  const Entity target = world.CreateEntity();
  target.Set(Position::Of({100, 40}));
  target.Set(Velocity{glm::vec2(-5, 3), 0.f});
  for (int i = 0; i < 20; ++i) {
    const Entity shot = world.CreateEntity();
    const auto number = static_cast<float>(i);
    shot.Set(Position::Of({number, -number}, 30));
    shot.Set(Velocity{glm::vec2(60, number), number});
    if (i % 3 == 0) shot.Set(Target{target});
    if (i % 3 == 1) {
      shot.Set(VerticalAcceleration{-200.f});
      shot.Set(Bounce{0, 3, 0.7f, 100.f, false});
    }
    if (i % 3 == 2) {
      shot.Set(MovementTarget::Unit(target));
      shot.Set(Trajectory{TrajectoryType::Polygon, 5, true, 50});
    }
  }
  Flight flight(world);
  flight.Run(70);
  const auto copy = restored(world);
  EXPECT_EQ(Flight(*copy).Run(500), flight.Run(500));
  EXPECT_TRUE(log.lines.empty());
}

TEST(World, ReadsAsNoneWhenNoneWasSaved) {
  EXPECT_EQ(readWorld(std::vector<uint8_t>{0xc0}), nullptr);
  EXPECT_THROW(readWorld(std::vector<uint8_t>{0x94, 0, 0x90, 0x90, 0x90}), Engine::InvalidOperationError);
}

}  // namespace
}  // namespace Save
