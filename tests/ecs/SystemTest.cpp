#include "ecs/System.h"

#include <gtest/gtest.h>

#include <thread>

#include "ecs/ComponentCloner.h"
#include "ecs/MessageQueue.h"
#include "ecs/RecordManager.h"
#include "engine/Log.h"

namespace Norvec {
namespace {

struct Speed {
  float value{};
};
struct Place {
  float value{};
};
struct Team {
  int value{};
  auto operator<=>(const Team&) const = default;
};
struct Gone {};
struct Named {
  std::string value;
};
struct Ping {
  int value;
};
struct Pong {
  int value;
};

struct Base : AEntitySetSystem {
  using Query = Filters<Without<Gone>>;
  using AEntitySetSystem::AEntitySetSystem;
};
struct MoveSystem final : Base {
  using Query = Filters<With<Speed, Place>, Base::Query>;
  using Base::Base;
  void PreUpdate(float) override { log += '('; }
  void PostUpdate(float) override { log += ')'; }
  void Update(float dt, Entity entity) override {
    entity.Get<Place>().value += entity.Get<Speed>().value * dt;
    log += static_cast<char>('0' + entity.EntityId);
    if (kill) std::exchange(kill, {}).Dispose();
  }
  std::string log;
  Entity kill;
};
struct NewcomerSystem final : AEntitySetSystem {
  using Query = Filters<WhenAdded<Speed>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity entity) override { seen.push_back(entity.EntityId); }
  std::vector<int> seen;
};
struct TeamSystem final : AEntityMultiMapSystem<Team> {
  using AEntityMultiMapSystem::AEntityMultiMapSystem;
  void Update(float, const Team& team, Entity entity) override {
    log += fmt::format("{}:{} ", team.value, entity.EntityId);
  }
  std::string log;
};

TEST(System, WalksWhoWasThereLessWhoLeft) {
  World world;
  auto move = Make<MoveSystem>(world);
  move->Run(1);
  EXPECT_EQ(move->log, "") << "nobody matches: no step at all";
  for (int i = 0; i < 3; ++i) {
    world.CreateEntity().Set(Speed{2});
    world.GetEntity(i + 1).Set(Place{});
  }
  move->kill = world.GetEntity(3);
  move->Run(0.5f);
  EXPECT_EQ(move->log, "(12)");
  EXPECT_EQ(world.GetEntity(1).Get<Place>().value, 1.f);
  move->SetEnabled(false);
  move->Run(1);
  EXPECT_EQ(move->log, "(12)");
}

TEST(System, ReactiveSetCollectsWhileDisabledAndEmptiesAfterwards) {
  World world;
  auto newcomers = Make<NewcomerSystem>(world);
  newcomers->SetEnabled(false);
  world.CreateEntity().Set(Speed{1});
  newcomers->Run(1);
  newcomers->SetEnabled(true);
  newcomers->Run(1);
  newcomers->Run(1);
  EXPECT_EQ(newcomers->seen, std::vector{1});
}

TEST(System, GroupsComeInTheOrderOfTheirKeys) {
  World world;
  auto teams = Make<TeamSystem>(world);
  for (const int team : {3, 1, 3}) world.CreateEntity().Set(Team{team});
  teams->Run(1);
  EXPECT_EQ(teams->log, "1:2 3:1 3:3 ");
}

struct StopSystem final : AEntitySetSystem {
  using Query = Filters<With<Speed>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity entity) override {
    Record(entity).Remove<Speed>();
    Post(Ping{entity.EntityId});
  }
};

TEST(System, MakesItsChangesAfterItsMessages) {
  World world;
  world.Set<RecordManager>(std::make_shared<RecordManager>());
  for (int i = 0; i < 2; ++i) world.CreateEntity().Set(Speed{1});
  std::vector<std::unique_ptr<ISystem>> systems;
  systems.push_back(Make<StopSystem>(world));
  systems[0]->SetEnabled(false);
  LinkedSequentialSystem group(std::move(systems));  // switches it on
  int moving = 0;
  const auto heard = world.Subscribe<Ping>([&](const Ping& m) { moving += world.GetEntity(m.value).Has<Speed>(); });
  group.Run(1);
  EXPECT_EQ(moving, 2);
  EXPECT_FALSE(world.GetEntities().With<Speed>().Any());
}

struct FaultySystem final : AEntitySetSystem {
  using Query = Filters<WhenAdded<Speed>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity entity) override {
    Record(entity).Set(Place{1});
    Post(Ping{entity.EntityId});
    if (entity.EntityId != 2) entity.Get<Team>();
  }
  void PostUpdate(float) override { ++ends; }
  int ends = 0;
};

TEST(System, AFailureCostsOneTurnAndIsLoggedOnce) {
  World world;
  world.Set<RecordManager>(std::make_shared<RecordManager>());
  std::vector<std::unique_ptr<ISystem>> systems;
  systems.push_back(Make<FaultySystem>(world));
  const auto& faulty = static_cast<FaultySystem&>(*systems[0]);
  SequentialSystem group(std::move(systems));
  std::vector<int> heard, failed;
  const auto hearing = world.Subscribe<Ping>([&](const Ping& ping) {
    heard.push_back(ping.value);
    if (ping.value == 1) throw Engine::Error("deaf");
  });
  const auto failing = world.Subscribe<TurnFailedMessage>([&](const auto& m) { failed.push_back(m.entity.EntityId); });
  for (int i = 0; i < 3; ++i) world.CreateEntity().Set(Speed{1});
  Engine::LogCapture log;
  for (int i = 0; i < 2; ++i) group.Run(1);
  EXPECT_EQ(heard, (std::vector{1, 2, 3}));
  EXPECT_EQ(failed, (std::vector{1, 3}));
  EXPECT_EQ(faulty.ends, 1) << "the reactive set was emptied";
  EXPECT_EQ(world.GetEntities().With<Place>().AsSet()->Count(), 3);
  ASSERT_EQ(log.lines.size(), 2u);
  EXPECT_EQ(log.lines[1].text, "deaf");
}

struct RowSystem final : AEntitySortedSetSystem<Team> {
  using AEntitySortedSetSystem::AEntitySortedSetSystem;
  bool IsBefore(const Team& a, const Team& b) const override { return a.value > b.value; }
  void Update(float, Entity entity) override { log += fmt::format("{} ", entity.EntityId); }
  std::string log;
};

TEST(System, RowsFollowTheirOwnOrder) {
  World world;
  auto rows = Make<RowSystem>(world);
  for (const int team : {3, 1, 7, 3, 5}) world.CreateEntity().Set(Team{team});
  rows->Run(1);
  EXPECT_EQ(std::exchange(rows->log, {}), "3 5 1 4 2 ");
  world.GetEntity(2).Set(Team{4});
  world.GetEntity(3).Remove<Team>();
  rows->Run(1);
  EXPECT_EQ(rows->log, "5 2 1 4 ");
}

struct SlicedSystem final : AEntitySetSystem {
  using Query = Filters<With<Speed, Place>>;
  explicit SlicedSystem(Norvec::World& world) : AEntitySetSystem(world) { SplitUpdates(ParallelRunner(3), 2); }
  void Update(float dt, std::span<const Entity> slice) override {
    ++slices;
    AEntitySetSystem::Update(dt, slice);
  }
  void Update(float, Entity entity) override {
    if (entity.EntityId == failAt) throw Engine::Error("no");
    entity.Get<Place>().value += entity.Get<Speed>().value;
  }
  std::atomic<int> slices = 0;
  int failAt = 0;
};

TEST(System, SlicesCoverEveryEntityOnceAndLoseOneTurnByAnError) {
  World world;
  auto sliced = Make<SlicedSystem>(world);
  const auto add = [&](int count) {
    for (int i = 0; i < count; ++i) {
      const Entity entity = world.CreateEntity();
      entity.Set(Speed{1});
      entity.Set(Place{});
    }
  };
  const auto moved = [&] {
    float sum = 0;
    world.ForEachEntity([&](Entity entity) { sum += entity.Get<Place>().value; });
    return sum;
  };
  add(5);
  sliced->Run(1);
  EXPECT_EQ(sliced->slices, 1) << "too few to split";
  add(1000);
  sliced->Run(1);
  EXPECT_EQ(sliced->slices, 4);
  EXPECT_EQ(moved(), 1010);
  sliced->failAt = 1;
  Engine::LogCapture log;
  sliced->Run(1);
  EXPECT_EQ(moved(), 1010 + 1005 - 1);
}

TEST(Recorder, PlaysInOrderAndGoesOnBehindAFailure) {
  World world;
  EntityCommandRecorder recorder;
  const Entity old = world.CreateEntity(), stale = world.CreateEntity();
  recorder.Record(old).Set(Speed{1}).Set(Speed{2}).Set(Named{"long enough to live on the heap"});
  recorder.Record(world).CreateEntity().Set(Team{7}).Disable<Team>();
  recorder.Record(stale).Set(Speed{9});
  stale.Dispose();
  const Entity reborn = world.CreateEntity();  // takes the id of the stale one

  Engine::LogCapture log;
  recorder.Execute();
  EXPECT_EQ(old.Get<Speed>().value, 2.f);
  EXPECT_EQ(old.Get<Named>().value, "long enough to live on the heap");
  EXPECT_EQ(world.GetEntity(3).Get<Team>().value, 7);
  EXPECT_FALSE(world.GetEntity(3).IsEnabled<Team>() || reborn.Has<Speed>());
  EXPECT_EQ(log.lines.size(), 1u);

  world.SetMaxCapacity<Place>(1);
  recorder.Record(old).Set(Place{1});
  recorder.Record(reborn).Set(Place{2});
  recorder.Record(reborn).Set(Speed{3});
  EXPECT_THROW(recorder.Execute(), Engine::InvalidOperationError);
  recorder.Execute();
  EXPECT_EQ(reborn.Get<Speed>().value, 3.f);
  EXPECT_TRUE(recorder.IsEmpty());
}

TEST(Recorder, OutlivesAPlaybackByAHandler) {
  World world;
  EntityCommandRecorder recorder;
  const Entity old = world.CreateEntity();
  const auto playing = world.Subscribe<Ping>([&](const Ping&) { recorder.Execute(); });
  const EntityRecord record = recorder.Record(old), made = recorder.Record(world).CreateEntity();
  made.Set(Team{1});
  record.SetSameAs<Team>(made);
  recorder.Record(world).Set(Speed{3}).Set(Place{1}).Remove<Place>();
  world.Publish(Ping{});
  EXPECT_EQ(old.Get<Team>().value, 1);
  EXPECT_TRUE(world.Has<Speed>() && !world.Has<Place>());
  recorder.Record(world).CreateEntity();
  record.SetSameAsWorld<Speed>();
  EXPECT_THROW(made.Dispose(), Engine::InvalidOperationError);
  recorder.Execute();
  EXPECT_EQ(old.Get<Speed>().value, 3.f);
}

TEST(Recorder, ChangesACopyOnceItIsComplete) {
  World world;
  EntityCommandRecorder recorder;
  ComponentCloner cloner;
  const Entity original = world.CreateEntity();
  original.Set(Speed{1});
  const auto playing = world.Subscribe<EntityCloned>([&](const EntityCloned&) { recorder.Execute(); });
  recorder.Record(original).CopyTo(cloner).Set<Speed>({2}).Set(Team{3});
  recorder.Execute();
  const Entity copy = world.GetEntity(2);
  EXPECT_EQ(copy.Get<Speed>().value, 2.f);
  EXPECT_EQ(copy.Get<Team>().value, 3);
}

TEST(Recorder, TakesCommandsFromSeveralThreads) {
  World world;
  EntityCommandRecorder recorder;
  std::vector<std::thread> threads;
  for (int t = 0; t < 4; ++t)
    threads.emplace_back([&] {
      for (int i = 0; i < 500; ++i) recorder.Record(world).CreateEntity().Set(Speed{1}).Set(Named{"x"});
    });
  for (auto& thread : threads) thread.join();
  recorder.Execute();
  const auto made = world.GetEntities().With<Speed, Named>().AsSet();
  EXPECT_EQ(made->Count(), 2000);
}

TEST(RecordManager, BlockedExecutionWaitsForTheScopeToEnd) {
  World world;
  world.Set<RecordManager>(std::make_shared<RecordManager>());
  RecordManager& manager = world.Get<RecordManager>();
  const Entity e = world.CreateEntity();
  BlockExecutionScope scope(manager);
  manager.Record(e).Set(Speed{1});
  {
    const auto token = scope.Open();
    manager.Execute();
    manager.Clear();
    EXPECT_FALSE(e.Has<Speed>());
  }
  manager.Execute();
  EXPECT_TRUE(e.Has<Speed>());
}

TEST(MessageQueue, PublishesInTheOrderOfPosting) {
  World world;
  MessageQueue queue;
  std::string log;
  bool fail = false;
  const auto pings = world.Subscribe<Ping>([&](const Ping& m) {
    log += fmt::format("a{} ", m.value);
    if (std::exchange(fail, false)) throw Engine::Error("no");
    if (m.value == 2) queue.PostponePublish(Pong{9});
    if (m.value == 5) {
      EXPECT_THROW(queue.PostponePublish(Ping{6}), Engine::InvalidOperationError);
    }
  });
  const auto pongs = world.Subscribe<Pong>([&](const Pong& m) { log += fmt::format("b{} ", m.value); });
  const auto post = [&] {
    queue.PostponePublish(Ping{1}), queue.PostponePublish(Pong{1}), queue.PostponePublish(Ping{3});
  };
  post();
  queue.Publish(world);
  queue.PostponePublish(Ping{2});
  queue.PostponePublish(Ping{5});
  queue.Publish(world);
  EXPECT_EQ(std::exchange(log, {}), "a1 b1 a3 a2 a5 b9 ");
  fail = true;
  post();
  EXPECT_THROW(queue.Publish(world), Engine::Error);
  queue.PostponePublish(Ping{4});
  queue.Publish(world);
  EXPECT_EQ(log, "a1 b1 a3 a4 ");
}

}  // namespace
}  // namespace Norvec
