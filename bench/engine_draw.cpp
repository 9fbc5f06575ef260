// How long a frame of sprites and the layout of a text take.

#include <benchmark/benchmark.h>

#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/text/TextLayout.h"

namespace Engine {
namespace {

// A full battle on a screen of 640 x 360: what the processor does for it, and with the software renderer's work.
void drawBattle(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  const bool isWhole = state.range(1);
  Loop loop(Loop::Pace::Driven);
  Window window(loop, "Bench", {640, 360});
  Display display(loop, window);
  CreateObject("camera").AddComponent<Camera>().GetTransform().SetEulerAngles({45, 0, 0});
  const auto sheet = Assets::load<SpriteSheet>("Transitions/Zombie");
  for (int i = 0; i < state.range(0); ++i) {
    auto& renderer = CreateObject("sprite").AddComponent<SpriteRenderer>();
    renderer.sprite = &sheet->sprites[static_cast<size_t>(i) % sheet->sprites.size()];
    renderer.GetTransform().SetPosition({i * 37 % 640 - 320, 0, i * 53 % 500 - 250});
    renderer.GetTransform().SetEulerAngles({45, 0, 0});
  }
  auto& moving = CreateObject("moving").AddComponent<SpriteRenderer>();  // still frames aren't sent
  moving.sprite = &sheet->sprites.front();
  float place = 0;
  for (auto _ : state) {
    moving.GetTransform().SetPosition({place = 1 - place, 0, 0});
    loop.Step();
    display.Draw();
    if (isWhole) display.Finish();
  }
  state.counters["draw calls"] = display.GetDrawCalls();
}
BENCHMARK(drawBattle)->ArgNames({"sprites", "whole"})->Args({2000, 0})->Args({2000, 1})->Unit(benchmark::kMicrosecond);

void layOutText(benchmark::State& state) {
  const auto font = Assets::load<Font>("Fonts/Plain");
  TextLayout layout;
  for (auto _ : state) {
    layout.Arrange("Deals <color=#ff8000>25</color> damage to all enemies around you and sets them on fire for 3 s.",
                   {.font = font.get()}, {0, 0, 120, 60});
  }
}
BENCHMARK(layOutText)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
