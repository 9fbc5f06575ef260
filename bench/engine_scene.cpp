// What a busy scene costs: objects that come and go, components that run, jobs.
#include <benchmark/benchmark.h>

#include "engine/loop/Jobs.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

class Mover : public Component {
 public:
  float speed = 1;
  Ref<SceneObject> shadow;
  void Update() override { GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() + speed); }
  EDITOR(Mover, Component, speed, shadow)
};

// A unit: itself, its body and its shadow.
SceneObject& makeUnit() {
  SceneObject& unit = CreateObject("unit");
  unit.AddComponent<Mover>().shadow = &CreateObject("shadow", &unit);
  CreateObject("body", &unit).AddComponent<Mover>();
  return unit;
}

void CopyAndDestroy(benchmark::State& state) {
  Loop loop(Loop::Pace::Driven);
  const SceneObject& unit = makeUnit();
  for (auto _ : state) {
    for (int i = 0; i < 100; ++i) Destroy(Instantiate(unit));
    loop.Step();
  }
  state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(CopyAndDestroy)->Unit(benchmark::kMicrosecond);

void FrameOfUnits(benchmark::State& state) {
  Loop loop(Loop::Pace::Driven);
  const SceneObject& unit = makeUnit();
  for (int i = 1; i < state.range(0); ++i) Instantiate(unit);
  for (auto _ : state) loop.Step();
}
BENCHMARK(FrameOfUnits)->Arg(300)->Arg(1000)->Unit(benchmark::kMicrosecond);

void ChainOfJobs(benchmark::State& state) {
  std::vector<float> values(1000);
  for (auto _ : state) {
    JobHandle last;
    for (int i = 0; i < 10; ++i)
      last = Jobs::runFor(
          1000, 32, [&](int j) { values[j] += 1; }, last);
    last.Complete();
  }
}
BENCHMARK(ChainOfJobs)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
