#include <gtest/gtest.h>

#include <random>
#include <set>

#include "ecs/Assembly.h"
#include "ecs/ComponentCloner.h"
#include "ecs/EntityContainers.h"
#include "engine/Log.h"

namespace Norvec {
namespace {

struct Number {
  ECS(4, 8, true)
  int value{};
};
struct Plain {
  int value{};
};
struct Flag {
  ECS(1, 8)
};
struct Owner {
  Entity value;
};
struct TaggedFlag {
  Flag value;
};
struct Deep {
  std::shared_ptr<int> value;
  Deep Clone() const { return {std::make_shared<int>(*value)}; }
};
struct IService {
  virtual ~IService() = default;
  virtual int Answer() const = 0;
};
struct Service final : IService {
  int Answer() const override { return 42; }
};

// Writes down every notice about Number, with the values its handlers see.
struct Recorder {
  explicit Recorder(World& world) {
    const auto note = [this](Notice& notice, std::string text) {
      subscriptions.push_back(notice.Subscribe([this, text](int id) { log += fmt::format("{}{} ", text, id); }));
    };
    ComponentStore& store = world.Store(typeOf<Number>());
    note(store.added, "added");
    note(store.enabled, "enabled");
    note(store.disabled, "disabled");
    note(world.entityCreated, "created");
    note(world.entityDisposing, "disposing");
    subscriptions.push_back(world.SubscribeEntityComponentChanged<Number>(
        [this](Entity, const Number& before, Number& now) { log += fmt::format("{}>{} ", before.value, now.value); }));
    subscriptions.push_back(world.SubscribeEntityComponentRemoved<Number>(
        [this](Entity, const Number& value) { log += fmt::format("lost{} ", value.value); }));
  }
  std::string Take() { return std::exchange(log, {}); }

  std::string log;
  std::vector<Subscription> subscriptions;
};

TEST(World, AnnouncesEveryChangeInItsOrder) {
  World world;
  Recorder recorder(world);
  const Entity e = world.CreateEntity();
  const struct {
    const char* step;
    std::function<void()> act;
    const char* notices;
  } table[] = {
      {"new", [&] { e.Set(Number{1}); }, "created1 added1 "},
      {"written", [&] { e.Set(Number{2}); }, "1>2 "},
      {"disabled", [&] { e.Disable<Number>(); }, "disabled1 "},
      {"disabled again", [&] { e.Disable<Number>(); }, ""},
      {"written while disabled", [&] { e.Set(Number{3}); }, "2>3 enabled1 "},
      {"written and disabled", [&] { e.SetDisabled(Number{4}); }, "disabled1 3>4 "},
      {"changed in place", [&] { e.Get<Number>().value = 5, e.NotifyChanged<Number>(); }, "4>5 "},
      {"removed", [&] { e.Remove<Number>(); }, "lost5 "},
      {"removed again", [&] { e.Remove<Number>(); }, ""},
      {"new and disabled", [&] { e.SetDisabled(Number{6}); }, "added1 disabled1 "},
      {"disposed", [&] { e.Dispose(); }, "disposing1 lost6 "},
      {"disposed again", [&] { e.Dispose(); }, ""},
      {"world disposed", [&] { world.CreateEntity().Set(Number{7}), recorder.Take(), world.Dispose(); }, "lost7 "},
  };
  for (const auto& row : table) {
    row.act();
    EXPECT_EQ(recorder.Take(), row.notices) << row.step;
  }
}

TEST(World, ShowsNobodyAValueThatAHandlerTookAway) {
  World world;
  const auto taking = world.SubscribeEntityComponentAdded<Number>([](Entity e, Number&) { e.Remove<Number>(); });
  int heard = 0;
  const auto listening = world.SubscribeEntityComponentAdded<Number>([&](Entity, Number&) { ++heard; });
  world.CreateEntity().Set(Number{1});
  EXPECT_EQ(heard, 0);
}

TEST(World, KeepsIdsVersionsAndLimits) {
  World world(3);
  const Entity first = world.CreateEntity(), second = world.CreateEntity();
  world.CreateEntity();
  EXPECT_EQ(first.EntityId, 1);
  EXPECT_THROW(world.CreateEntity(), Engine::InvalidOperationError);
  second.Set(Plain{8});
  second.Dispose();
  const Entity reborn = world.CreateEntity();
  EXPECT_EQ(reborn.EntityId, 2);
  EXPECT_EQ(reborn.Version, 1);
  EXPECT_FALSE(second.IsAlive() || second.Has<Plain>() || reborn.Has<Plain>());

  Engine::LogCapture log;
  second.Set(Plain{9});
  EXPECT_FALSE(reborn.Has<Plain>()) << "a handle to the dead must not strike the living";
  EXPECT_EQ(log.lines.size(), 1u);
  EXPECT_THROW(Entity().Set(Plain{1}), Engine::InvalidOperationError);
  EXPECT_THROW(Entity().Enable<Plain>(), Engine::InvalidOperationError);
  EXPECT_THROW(first.Get<Plain>(), Engine::InvalidOperationError);

  first.Set(Owner{}), reborn.SetSameAs<Owner>(first);
  EXPECT_TRUE(world.SetMaxCapacity<Owner>(1));
  EXPECT_THROW(reborn.Set(Owner{first}), Engine::InvalidOperationError) << "a second value where one fits";
  EXPECT_TRUE(reborn.Has<Owner>());
  EXPECT_TRUE(world.SetMaxCapacity<Plain>(1));
  world.Set(Plain{1});
  EXPECT_THROW(first.Set(Plain{2}), Engine::InvalidOperationError);
  EXPECT_FALSE(first.Has<Plain>());
  first.Set<Flag>();
  reborn.Set<Flag>();
  first.Remove<Flag>();
  EXPECT_TRUE(reborn.Has<Flag>());
  EXPECT_TRUE(typeOf<TaggedFlag>().isFlag && !typeOf<Plain>().isFlag);
}

TEST(World, KnowsNobodyFromAnEarlierOne) {
  Entity stale;
  {
    World before;
    stale = before.CreateEntity();
  }
  World world;
  world.CreateEntity();
  EXPECT_FALSE(stale.IsAlive());
}

TEST(World, SharesValuesUntilOneIsWritten) {
  World world;
  const Entity a = world.CreateEntity(), b = world.CreateEntity(), c = world.CreateEntity();
  a.Set(Plain{1});
  b.SetSameAs<Plain>(a);
  c.Set(Plain{5});
  a.Get<Plain>().value = 2;
  EXPECT_EQ(b.Get<Plain>().value, 2);
  a.Dispose();
  EXPECT_EQ(b.Get<Plain>().value, 2);
  EXPECT_EQ(c.Get<Plain>().value, 5);
  const Entity d = world.CreateEntity();
  d.SetSameAs<Plain>(b);
  d.Set(Plain{3});
  EXPECT_EQ(b.Get<Plain>().value, 2);
  EXPECT_THROW(d.SetSameAs<Number>(b), Engine::InvalidOperationError);
}

TEST(World, ReferencesSurviveAdditions) {
  World world;
  const Entity first = world.CreateEntity();
  first.Set(Plain{1});
  Plain& value = first.Get<Plain>();
  for (int i = 0; i < 1000; ++i) world.CreateEntity().Set(Plain{i});
  value.value = 77;
  EXPECT_EQ(first.Get<Plain>().value, 77);
}

TEST(World, ReadsContractsAsReferences) {
  World world;
  world.Set<IService>(std::make_shared<Service>());
  EXPECT_EQ(world.Get<IService>().Answer(), 42);
  EXPECT_EQ(world.TryGet<Plain>(), nullptr);
}

TEST(World, ClonesThroughProcessorsWhenAsked) {
  struct Processing final : ComponentCloner {
    bool SimpleSet() const override { return false; }
  } deep;
  ComponentCloner simple;
  World world;
  const Entity source = world.CreateEntity();
  source.Set(Deep{std::make_shared<int>(1)});
  source.SetDisabled(Plain{2});
  source.Disable();
  Entity heard;
  const auto subscription = world.Subscribe<EntityCloned>([&](const EntityCloned& m) { heard = m.copy; });
  const Entity copy = source.CopyTo(world, deep);
  EXPECT_EQ(heard, copy);
  EXPECT_FALSE(copy.IsEnabled() || copy.IsEnabled<Plain>());
  EXPECT_EQ(copy.Get<Plain>().value, 2);
  EXPECT_NE(copy.Get<Deep>().value, source.Get<Deep>().value);
  EXPECT_EQ(source.CopyTo(world, simple).Get<Deep>().value, source.Get<Deep>().value);
}

TEST(Assembly, IsHeardOfOnceItIsWhole) {
  World world;
  Recorder recorder(world);
  auto plain = world.GetEntities().With<Plain>().Without<Number>().AsSet();
  auto whole = world.GetEntities().With<Plain, Number>().AsSet();
  auto bare = world.GetEntities().Without<Plain>().AsSet();
  auto fresh = world.GetEntities().With<Number>().WhenAdded<Plain>().AsSet();
  int passers = 0, seen = 0;
  const auto passing = plain->EntityAdded.Subscribe([&](Entity) { ++passers; });
  const auto seeing = whole->EntityAdded.Subscribe([&](Entity e) { seen = e.Get<Number>().value; });
  const auto make = [&](int value) {
    return assemble(world.CreateEntity(), [&](Entity made) {
      made.Set<Flag>();
      made.Set(Plain{});
      made.Remove<Flag>();
      made.Set(Number{0});
      assemble(made, [&](Entity same) { same.Set(Number{value}); });
      EXPECT_EQ(whole->Count(), value - 7);
    });
  };
  EXPECT_EQ(make(7).EntityId, 1);
  EXPECT_EQ(recorder.Take(), "created1 added1 ");
  EXPECT_EQ(seen, 7);
  EXPECT_EQ(passers, 0);
  EXPECT_EQ(bare->Count(), 0);
  EXPECT_EQ(fresh->Count(), 1);

  auto later = world.GetEntities().With<Number>().AsSet();  // the next one of its kind comes here, too
  make(8);
  EXPECT_EQ(later->Count(), 2);

  EXPECT_ANY_THROW(assemble(world.CreateEntity(), [](Entity made) {
    made.SetDisabled(Number{});
    throw Engine::Error("half way");
  }));
  EXPECT_EQ(recorder.Take(), "created2 added2 created3 added3 disabled3 ");
  world.GetEntity(3).Enable<Number>();
  EXPECT_EQ(later->Count(), 3);
}

TEST(Assembly, MayEndInDisposal) {
  World world;
  auto numbers = world.GetEntities().With<Number>().AsSet();
  Entity next;
  const Entity gone = assemble(world.CreateEntity(), [&](Entity made) {
    made.Set(Number{1});
    made.Dispose();
    next = world.CreateEntity();  // takes over the id, and is a stranger to this assembly
    next.Set(Number{2});
  });
  EXPECT_FALSE(gone.IsAlive());
  EXPECT_EQ(next.EntityId, gone.EntityId);
  EXPECT_TRUE(numbers->Contains(next));
  EXPECT_EQ(numbers->Count(), 1);
}

TEST(Containers, FollowEveryChange) {
  World world;
  auto set = world.GetEntities().With<Plain>().Without<Flag>().AsSet();
  auto either = world.GetEntities().WithEither<Plain, Number>().AsSet();
  auto bare = world.GetEntities().Without<Flag>().AsSet();
  const Entity e = world.CreateEntity();
  const struct {
    std::function<void()> act;
    bool inSet, inEither, inBare;
  } table[] = {
      {[] {}, false, false, true},
      {[&] { e.Set(Plain{1}); }, true, true, true},
      {[&] { e.Set<Flag>(); }, false, true, false},
      {[&] { e.Disable<Flag>(); }, true, true, true},
      {[&] { e.Disable<Plain>(); }, false, false, true},
      {[&] { e.Set(Number{1}); }, false, true, true},
      {[&] { e.Enable<Plain>(); }, true, true, true},
      {[&] { e.Remove<Number>(); }, true, true, true},
      {[&] { e.Disable(); }, false, false, false},
      {[&] { e.Enable(); }, true, true, true},
      {[&] { e.Dispose(); }, false, false, false},
  };
  int row = 0;
  for (const auto& step : table) {
    step.act();
    EXPECT_EQ(set->Contains(e), step.inSet) << row;
    EXPECT_EQ(either->Contains(e), step.inEither) << row;
    EXPECT_EQ(bare->Contains(e), step.inBare) << row++;
  }
}

TEST(Containers, TakeNobodyInWhoIsLeaving) {
  World world;
  auto set = world.GetEntities().With<Plain>().AsSet();
  const auto farewell = world.SubscribeEntityDisposed([](Entity e) {
    e.Set(Plain{e.Get<Plain>().value + 1});
    e.Disable<Plain>(), e.Enable<Plain>();
    e.Dispose();
  });
  auto late = world.GetEntities().With<Plain>().AsSet();
  const Entity e = world.CreateEntity();
  e.Set(Plain{1});
  e.Dispose();
  EXPECT_EQ(set->Count() + late->Count(), 0);
  EXPECT_EQ(world.CreateEntity().Version, 1);
}

// Changes at random, and handlers that change more in the middle of each.
TEST(Containers, HoldAtAllTimesWhatASearchFinds) {
  for (unsigned seed = 0; seed < 300; ++seed) {
    std::mt19937 random(seed);
    World world;
    const auto act = [&] {
      const Entity e = world.GetEntity(static_cast<int>(random() % 6));
      const Plain value{static_cast<int>(random() % 5)};
      switch (e ? random() % 12 : 12) {
        case 0:
          return e.Set(value);
        case 1:
          return e.SetDisabled(value);
        case 2:
          return e.Set(Number{value.value});
        case 3:
          return e.Set<Flag>();
        case 4:
          return e.Remove<Plain>();
        case 5:
          return e.Remove<Number>();
        case 6:
          return e.Remove<Flag>();
        case 7:
          return e.Disable<Plain>();
        case 8:
          return e.Enable<Plain>();
        case 9:
          return e.Disable();
        case 10:
          return e.Enable();
        case 11:
          return e.Dispose();
        default:
          world.CreateEntity();
      }
    };
    std::vector<EntityQueryBuilder> queries = {
        world.GetEntities().With<Plain>().Without<Flag>(), world.GetEntities().WithEither<Plain, Number>(),
        world.GetEntities().WithoutEither<Plain, Flag>(), world.GetDisabledEntities().With<Number>(),
        world.GetEntities().With<Plain>([](const Plain& plain) { return plain.value > 2; })};
    std::vector<std::unique_ptr<EntitySet>> sets;
    std::vector<Subscription> meddlers;
    int depth = 0;
    const auto meddle = [&](int) {
      if (++depth < 3 && random() % 3 == 0) act();
      --depth;
    };
    for (const EntityQueryBuilder& query : queries) {
      sets.push_back(query.AsSet());
      for (const ComponentType* type : {&typeOf<Plain>(), &typeOf<Number>(), &typeOf<Flag>()}) {
        ComponentStore& store = world.Store(*type);
        for (auto* event : {&store.added, &store.changed, &store.removed, &store.enabled, &store.disabled})
          meddlers.push_back(event->Subscribe(meddle));
      }
      meddlers.push_back(world.entityDisposing.Subscribe(meddle));
    }
    const auto byValue = world.GetEntities().AsMultiMap<Plain>();
    const auto sorted = world.GetEntities().AsSortedSet<Plain>();
    for (int step = 0; step < 60; ++step) {
      act();
      if (step % 20 == 19) {
        world.LineUp();
        for (size_t i = 0; i < sets.size(); ++i)
          ASSERT_TRUE(std::ranges::equal(sets[i]->GetEntities(), queries[i].AsSet()->GetEntities())) << "seed " << seed;
      }
      for (size_t i = 0; i < sets.size(); ++i) {
        std::set<Entity> found;
        queries[i].ForEach([&](Entity e) { found.insert(e); });
        const auto members = sets[i]->GetEntities();
        ASSERT_EQ(std::set(members.begin(), members.end()), found) << "query " << i << ", seed " << seed;
      }
      int previous = 0;
      for (const Entity e : sorted->GetEntities()) {
        const Plain value = e.Get<Plain>();
        ASSERT_LE(std::exchange(previous, value.value), value.value) << "seed " << seed;
        ASSERT_TRUE(std::ranges::count((*byValue)[value], e)) << "seed " << seed;
      }
    }
  }
}

TEST(Containers, ForgetTheDeadWhateverHandlersDo) {
  World world;
  int farewells = 0;
  const auto failing = world.entityDisposing.Subscribe([](int) { throw Engine::Error("no"); });
  const auto counting = world.SubscribeEntityDisposed([&](Entity) { ++farewells; });
  const auto set = world.GetEntities().With<Plain>().AsSet();
  const Entity first = world.CreateEntity();
  first.Set(Plain{1});
  EXPECT_THROW(first.Dispose(), Engine::Error);
  EXPECT_EQ(set->Count(), 0);
  const Entity second = world.CreateEntity();
  EXPECT_EQ(second.EntityId, first.EntityId);
  second.Set(Plain{2});
  EXPECT_TRUE(set->Contains(second) && !set->Contains(first));
  world.Dispose();
  EXPECT_EQ(farewells, 2);
}

TEST(Containers, CollectChangesUntilCompleted) {
  World world;
  const Entity a = world.CreateEntity(), b = world.CreateEntity();
  a.Set(Plain{1});
  auto added = world.GetEntities().WhenAdded<Plain>().AsSet();
  auto changed =
      world.GetEntities().WhenChanged<Plain>().With<Plain>([](const Plain& p) { return p.value > 5; }).AsSet();
  auto removed = world.GetEntities().WhenRemoved<Plain>().AsSet();
  EXPECT_EQ(added->Count(), 0);
  b.Set(Plain{2});
  a.Set(Plain{6});
  EXPECT_TRUE(added->Contains(b) && !added->Contains(a));
  EXPECT_TRUE(changed->Contains(a) && !changed->Contains(b));
  added->Complete();
  b.Remove<Plain>();
  EXPECT_EQ(added->Count(), 0);
  EXPECT_TRUE(removed->Contains(b));
}

TEST(Containers, GroupByValueAndFollowIt) {
  World world;
  const Entity one = world.CreateEntity(), two = world.CreateEntity();
  std::vector<Entity> arms;
  auto byOwner = world.GetEntities().AsMultiMap<Owner>();
  auto byNumber = world.GetEntities().AsMap<Plain>();
  for (int i = 0; i < 3; ++i) {
    arms.push_back(world.CreateEntity());
    arms[i].Set(Owner{one});
    arms[i].Set(Plain{i});
  }
  EXPECT_EQ(byOwner->Count({one}), 3);
  arms[0].Set(Owner{two});
  EXPECT_EQ(byOwner->Count({one}), 2);
  EXPECT_EQ((*byOwner)[{two}][0], arms[0]);
  arms[0].Dispose();
  EXPECT_FALSE(byOwner->ContainsKey({two}));

  arms[1].Set(Plain{10});
  EXPECT_EQ((*byNumber)[{10}], arms[1]);
  EXPECT_THROW((*byNumber)[{1}], Engine::KeyNotFoundError);
  EXPECT_THROW(two.Set(Plain{10}), Engine::ArgumentError);
  EXPECT_THROW(arms[2].Set(Plain{10}), Engine::ArgumentError);
  EXPECT_EQ((*byNumber)[{10}], arms[1]);
}

TEST(Containers, KeepTheirOrderWhenAKeyIsWrittenAgain) {
  World world;
  const auto byOwner = world.GetEntities().AsMultiMap<Owner>();
  std::vector<Entity> arms;
  for (int i = 0; i < 3; ++i) arms.emplace_back(world.CreateEntity()).Set(Owner{});
  arms[0].Set(Owner{});
  const auto members = (*byOwner)[{}];
  EXPECT_EQ(std::vector(members.begin(), members.end()), arms);
}

TEST(Containers, AreSharedBetweenEqualQueriesOnly) {
  World world;
  const auto shared = [](EntityQueryBuilder& query) { return &query.SharedSet(); };
  EXPECT_EQ(shared(world.GetEntities().With<Plain, Number>().Without<Flag>()),
            shared(world.GetEntities().Without<Flag>().With<Number>().With<Plain>()));
  EntitySet* pairs = shared(world.GetEntities().WithEither<Plain, Number>().WithEither<Flag, Owner>());
  EntitySet* crossed = shared(world.GetEntities().WithEither<Plain, Owner>().WithEither<Flag, Number>());
  EXPECT_NE(pairs, crossed);
  world.GetEntities().With<Plain>().SharedSet();
  const auto isBig = [](const Plain& plain) { return plain.value > 5; };
  EXPECT_THROW(world.GetEntities().With<Plain>(isBig).SharedSet(), Engine::NotSupportedError);
}

}  // namespace
}  // namespace Norvec
