// The entity library's hot paths: what a fixed step does to thousands of entities.

#include <benchmark/benchmark.h>

#include "../tests/Allocations.h"
#include "ecs/System.h"

namespace Norvec {
namespace {

constexpr int ENTITIES = 100'000;
constexpr float STEP = 0.02f;

struct Position {
  float x{}, y{}, height{};
};
struct Velocity {
  float x{}, y{};
};
struct Burning {
  float left{};
};
struct Hidden {};

void Advance(Position& position, const Velocity& velocity) {
  position.x += velocity.x * STEP;
  position.y += velocity.y * STEP;
}

struct MoveSystem final : AEntitySetSystem {
  using Query = Filters<With<Position, Velocity>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity entity) override { Advance(entity.Get<Position>(), entity.Get<Velocity>()); }
};

struct TightMoveSystem final : AEntitySetSystem {
  using Query = MoveSystem::Query;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, std::span<const Entity> movers) override {
    const auto positions = _world.GetComponents<Position>();
    const auto velocities = _world.GetComponents<Velocity>();
    for (const Entity mover : movers) Advance(positions[mover], velocities[mover]);
  }
};

// The yardstick for the walks: the same structures in two plain arrays.
void PlainArrays(benchmark::State& state) {
  std::vector<Position> positions(ENTITIES);
  std::vector<Velocity> velocities(ENTITIES, {1, 2});
  for (auto _ : state) {
    for (int i = 0; i < ENTITIES; ++i) Advance(positions[i], velocities[i]);
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainArrays)->Unit(benchmark::kMicrosecond);

template <class System>
void Walk(benchmark::State& state) {
  World world;
  for (int i = 0; i < ENTITIES; ++i) {
    const Entity entity = world.CreateEntity();
    entity.Set(Position{});
    entity.Set(Velocity{1, 2});
  }
  const auto move = Make<System>(world);
  for (auto _ : state) move->Run(STEP);
}
BENCHMARK(Walk<MoveSystem>)->Unit(benchmark::kMicrosecond);
BENCHMARK(Walk<TightMoveSystem>)->Unit(benchmark::kMicrosecond);

// A set over three components follows one of them coming and going.
void AddAndRemove(benchmark::State& state) {
  World world;
  const auto set = world.GetEntities().With<Position, Velocity, Burning>().AsSet();
  std::vector<Entity> entities;
  for (int i = 0; i < ENTITIES; ++i) {
    entities.push_back(world.CreateEntity());
    entities[i].Set(Position{});
    entities[i].Set(Velocity{});
  }
  for (auto _ : state) {
    for (const Entity entity : entities) entity.Set(Burning{1});
    for (const Entity entity : entities) entity.Remove<Burning>();
  }
  state.SetItemsProcessed(state.iterations() * ENTITIES * 2);
}
BENCHMARK(AddAndRemove)->Unit(benchmark::kMicrosecond);

template <int>
struct Part {
  float value{};
};
template <int>
struct Flag {};

// A shot is put together while it is marked as unfinished, flies for a moment, is marked as gone, and goes. Meanwhile
// as many sets listen as the argument says, most of them for others.
void ShotLife(benchmark::State& state) {
  static const auto parts = []<int... I>(std::integer_sequence<int, I...>) { return std::array{&typeOf<Part<I>>()...}; }
  (std::make_integer_sequence<int, 60>());
  constexpr int SHOT_PARTS = 16;
  using Unfinished = Flag<0>;
  using Gone = Flag<1>;

  World world;
  std::vector<std::unique_ptr<EntitySet>> sets;
  for (int i = 0; i < state.range(0); ++i) {
    EntityQueryBuilder query = world.GetEntities();
    query.Without<Gone>();
    if (i % 2 == 0) query.Without<Unfinished>();
    query.Add(FilterKind::With, *parts[i % SHOT_PARTS]).Add(FilterKind::With, *parts[i * 7 % parts.size()]);
    sets.push_back(query.AsSet());
  }
  const float value = 1;
  const auto live = [&] {
    const Entity shot = world.CreateEntity();
    shot.Set<Unfinished>();
    for (int i = 0; i < SHOT_PARTS; ++i) parts[i]->Set(shot, &value, true);
    shot.Remove<Unfinished>();
    parts[0]->Set(shot, &value, true);
    shot.Remove(*parts[1]);
    shot.Set<Gone>();
    shot.Dispose();
  };
  live();
  const int64_t before = allocations;
  for (auto _ : state) live();
  state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(ShotLife)->Arg(0)->Arg(100)->Arg(250);

template <int>
struct Nobody {
  int value{};
};
template <int I>
struct IdleSystem final : AEntitySetSystem {
  using Query = Filters<With<Position, Nobody<I>>>;
  using AEntitySetSystem::AEntitySetSystem;
};
void IdleStep(benchmark::State& state) {
  World world;
  for (int i = 0; i < 1000; ++i) world.CreateEntity().Set(Position{});
  std::vector<std::unique_ptr<ISystem>> systems;
  [&]<int... I>(std::integer_sequence<int, I...>) { (systems.push_back(Make<IdleSystem<I>>(world)), ...); }
  (std::make_integer_sequence<int, 150>());
  SequentialSystem group(std::move(systems));
  for (auto _ : state) group.Run(STEP);
}
BENCHMARK(IdleStep);

struct Owner {
  Entity value;
};
struct Burned {
  Entity unit;
};

// Records and posts while it walks: a burning unit burns out and catches fire again.
struct BurnSystem final : AEntitySetSystem {
  using Query = Filters<With<Burning>, Without<Hidden>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float dt, Entity unit) override {
    if ((unit.Get<Burning>().left -= dt) > 0) return;
    Record(unit).Remove<Burning>().Set(Burning{0.1f});
    Record(_world).CreateEntity().Set(Owner{unit}).Dispose();
    Post(Burned{unit});
  }
};
struct IgnitedSystem final : AEntitySetSystem {
  using Query = Filters<WhenAdded<Burning>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity unit) override { unit.NotifyChanged<Burning>(); }
};
struct OwnersSystem final : AEntityMultiMapSystem<Owner> {
  using AEntityMultiMapSystem::AEntityMultiMapSystem;
  void Update(float, const Owner&, Entity thing) override { thing.NotifyChanged<Owner>(); }
};
struct ChangedOwnersSystem final : AEntityMultiMapSystem<Owner> {
  using Query = Filters<WhenChanged<Owner>>;
  using AEntityMultiMapSystem::AEntityMultiMapSystem;
  void Update(float, const Owner&, Entity thing) override { benchmark::DoNotOptimize(thing); }
};

// A step in which much happens and nothing grows: it must not allocate.
void SteadyStep(benchmark::State& state) {
  World world;
  world.Set<RecordManager>(std::make_shared<RecordManager>());
  const auto heard = world.Subscribe<Burned>([](const Burned& m) { benchmark::DoNotOptimize(m); });
  for (int i = 0; i < 300; ++i) {
    const Entity unit = world.CreateEntity(), skill = world.CreateEntity();
    unit.Set(Position{});
    unit.Set(Velocity{1, 2});
    unit.Set(Burning{0.001f * i});
    skill.Set(Owner{unit});
  }
  std::vector<std::unique_ptr<ISystem>> systems;
  systems.push_back(Make<MoveSystem>(world));
  systems.push_back(Make<BurnSystem>(world));
  systems.push_back(Make<IgnitedSystem>(world));
  systems.push_back(Make<OwnersSystem>(world));
  systems.push_back(Make<ChangedOwnersSystem>(world));
  SequentialSystem group(std::move(systems));
  for (int i = 0; i < 100; ++i) group.Run(STEP);
  const int64_t before = allocations;
  for (auto _ : state) group.Run(STEP);
  state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(SteadyStep)->Unit(benchmark::kMicrosecond);

void RecordAndPlay(benchmark::State& state) {
  World world;
  EntityCommandRecorder recorder;
  std::vector<Entity> entities;
  for (int i = 0; i < 1000; ++i) entities.push_back(world.CreateEntity());
  for (auto _ : state) {
    for (const Entity entity : entities) recorder.Record(entity).Set(Burning{1}).Remove<Burning>();
    recorder.Execute();
  }
  state.SetItemsProcessed(state.iterations() * 2000);
}
BENCHMARK(RecordAndPlay)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Norvec
