// What a screen of the interface costs: at rest, when a text changes, when all is drawn, when rows come and go. It is
// the gallery, which also holds controls of the game.

#include <benchmark/benchmark.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Interface.h"
#include "engine/canvas/Text.h"
#include "engine/device/Screen.h"
#include "engine/draw/Display.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

using namespace Engine;

namespace {

// 100 rows in nested groups: a picture, two texts and a frame each, which makes 500 elements.
struct Screenful {
  Screenful() {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    window = std::make_unique<Window>(loop, "Benchmark", glm::ivec2(1280, 720));
    Scenes::load("Gallery");
    loop.Step();
    label = &Scenes::findObject("gallery")->Find("toolkit/list/view/content/3/5/name").GetComponent<Text>();
  }

  Loop loop{Loop::Pace::Driven};
  std::unique_ptr<Window> window;
  Interface interface { loop };
  Text* label;
};

}  // namespace

static void StillFrame(benchmark::State& state) {
  Screenful screen;
  for (auto _ : state) screen.loop.Step();
}
BENCHMARK(StillFrame)->Unit(benchmark::kMicrosecond);

static void ChangedText(benchmark::State& state) {
  Screenful screen;
  int i = 0;
  for (auto _ : state) {
    screen.label->SetText(++i % 2 ? "One" : "Another");
    Layout::settle();
  }
}
BENCHMARK(ChangedText)->Unit(benchmark::kMicrosecond);

static void DrawnFrame(benchmark::State& state) {
  Screenful screen;
  const RenderTexture picture({1280, 720});
  Painter painter;
  painter.SetTarget(picture);
  for (auto _ : state) {
    Canvas::drawAll(painter);
    painter.Send();
  }
  state.counters["calls"] = painter.GetDrawCalls();
}
BENCHMARK(DrawnFrame)->Unit(benchmark::kMicrosecond);

// Ten entries of four elements each appear, are laid out and go.
static void OpenedRows(benchmark::State& state) {
  Screenful screen;
  const SceneObject& ten = Assets::load<Template>("Templates/Gallery/Ten")->GetOriginal();
  SceneObject& content = *screen.label->GetObject().GetParent()->GetParent()->GetParent();
  for (auto _ : state) {
    SceneObject& rows = Instantiate(ten, &content);
    Layout::settle();
    Destroy(rows);
    screen.loop.Step();
  }
}
BENCHMARK(OpenedRows)->Unit(benchmark::kMicrosecond);
