// What a frame costs two minutes into the first level, with all the enemies that it allows at a time, by phase: the
// whole game at 640 x 360, drawn by the processor. All times are microseconds a frame.

#include <chrono>

#include <benchmark/benchmark.h>

#include "core/Global.h"
#include "data/Movement.h"
#include "engine/Random.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Interface.h"
#include "engine/device/Application.h"
#include "engine/device/Controls.h"
#include "engine/draw/Display.h"
#include "engine/scene/Scene.h"
#include "worlds/WorldManager.h"

namespace App {
namespace {

using namespace Engine;

constexpr int TWO_MINUTES = 120 * 60;  // frames

size_t countUnits() {
  const Norvec::World* game = Managers::WorldManager::GetWorld(Global::Worlds::GAME);
  size_t count = 0;
  if (game) game->ForEachEntity([&](Norvec::Entity entity) { count += entity.Has<Data::Components::RVOAgent>(); });
  return count;
}

void frameInBattle(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("quib-{}", getpid());
  Application::setDataFolder(folder);
  Random::seed(42);
  Loop loop(Loop::Pace::Driven);
  Window window(loop, "Bench", {640, 360});
  Display display(loop, window);
  Controls controls(loop);
  Audio audio(loop);
  Interface interface(loop);
  Scenes::load("Start");
  for (int frame = 0; frame < TWO_MINUTES; ++frame) loop.Step();

  // Each place of the frame ends the phase before it.
  using Clock = std::chrono::steady_clock;
  std::map<std::string, double> phases;
  Clock::time_point last;
  const auto end = [&](const char* phase) {
    const auto now = Clock::now();
    phases[phase] += std::chrono::duration<double, std::micro>(now - last).count();
    last = now;
  };
  const Subscription steps = loop.FixedStep.Subscribe([&] { end("1 fixed steps"); });
  const Subscription updates = loop.LateUpdate.Subscribe([&] { end("2 updates"); });
  const Subscription layout = loop.Drawing.Subscribe([&] { end("3 layout"); });
  for (auto _ : state) {
    last = Clock::now();
    loop.Step();
    end("4 end of frame");
    display.Draw();
    end("5 drawing, sorted and sent");
    display.Finish();
    end("6 drawing, pixels");
  }
  for (const auto& [phase, time] : phases)
    state.counters[phase] = benchmark::Counter(time, benchmark::Counter::kAvgIterations);
  state.counters["units"] = static_cast<double>(countUnits());
  state.counters["draw calls"] = display.GetDrawCalls();
  std::filesystem::remove_all(folder);
}
BENCHMARK(frameInBattle)->Iterations(600)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace App
