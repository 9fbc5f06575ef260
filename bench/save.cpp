// Saving happens between two frames: a run of 1,000 entities should take less than 20 ms.

#include <benchmark/benchmark.h>

#include "data/Catalogue.h"
#include "data/ModifierManager.h"
#include "save/Cipher.h"
#include "save/WorldFormatter.h"

namespace Save {
namespace {

using namespace Data;
using namespace Data::Components;

// What a unit in the middle of a fight holds, more or less.
void fill(Norvec::World& world) {
  for (int i = 0; i < 1000; ++i) {
    const Entity unit = world.CreateEntity();
    const auto number = static_cast<float>(i);
    unit.Set(Position::Of({number, number * 0.5f}));
    unit.Set(Velocity{glm::vec2(number, 1), 0.f});
    unit.Set(Health{number});
    unit.Set(TargetType{TargetType::ENEMY});
    unit.Set(RVOAgent{20.f, 8.f});
    unit.Set(Attack{number});
    unit.Set(Armor{1.f});
    unit.Set(Cooldown{0.5f});
    unit.Set(Cooling{0.1f});
    unit.Set(MovementTarget::Point({1, 2}));
    unit.Set(Direction{{0, 1}});
    unit.Set(LineOfSight{});
    unit.Set(Drops::Drops{{}, 0.1f});
    unit.Set(ExperienceProvider{3.f});
    unit.Set(DamageAccumulator{});
    unit.Set(Owner{unit});
    unit.Set(Target{unit});
    unit.Set(SimpleAnimation{.key = i});
    unit.Set(EcsEntityNameComponent{"a unit"});
    unit.Set<Busy>();
    unit.Set<AcceptsModifications>();
    if (i % 4 == 0) modify<&Velocity::value>(unit, ModifierType::Reset, glm::vec2(0), unit);
  }
}

void WriteWorld(benchmark::State& state) {
  Norvec::World world;
  fill(world);
  size_t size = 0;
  for (auto _ : state) {
    ValueWriter writer;
    writeWorld(writer, world);
    const auto encrypted = Cipher::encrypt(writer.bytes);
    size = writer.bytes.size();
    benchmark::DoNotOptimize(encrypted.data());
  }
  state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(WriteWorld)->Unit(benchmark::kMillisecond);

void ReadWorld(benchmark::State& state) {
  Norvec::World world;
  fill(world);
  ValueWriter writer;
  writeWorld(writer, world);
  for (auto _ : state) benchmark::DoNotOptimize(readWorld(writer.bytes));
}
BENCHMARK(ReadWorld)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Save
