#include "engine/loop/Loop.h"

#include <chrono>
#include <thread>

#include "engine/Errors.h"
#include "engine/canvas/Layout.h"
#include "engine/loop/Background.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Scheduler.h"
#include "engine/loop/Task.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

using Steady = std::chrono::steady_clock;

struct Time {
  float deltaTime = 0, unscaledDeltaTime = 0, scale = 1;
  double time = 0, unscaledTime = 0;
  uint64_t fixedSteps = 0;
  uint64_t frame = 0;
  Steady::time_point start = Steady::now();
  Steady::time_point lastFrame = start;
} now;

Loop* current = nullptr;

// Nobody plays then, and hidden windows don't hold frames back as a screen does.
constexpr int unfocusedFrameRate = 10;

double seconds(Steady::duration duration) { return std::chrono::duration<double>(duration).count(); }

// Counted in whole steps, so that long runs do not drift.
double timeOfStep(uint64_t step) { return static_cast<double>(step) / 50; }
static_assert(Clock::fixedStep == 1 / 50.f);

// Lays out first, so that components find their final sizes when they start.
void startNew() {
  if (!Lifecycle::HasNew()) return;
  Layout::settle();
  Lifecycle::StartNew();
}

// Tasks and routines of destroyed objects have to end before the memory of these objects goes.
void freeDestroyed() {
  if (!Lifecycle::HasDestroyed()) return;
  Detail::TaskFrame::CancelOwnerless();
  Scheduler::dropOwnerless();
  Lifecycle::FreeDestroyed();
}

}  // namespace

float Clock::deltaTime() { return now.deltaTime; }
float Clock::unscaledDeltaTime() { return now.unscaledDeltaTime; }
double Clock::time() { return now.time; }
double Clock::unscaledTime() { return now.unscaledTime; }
uint64_t Clock::fixedSteps() { return now.fixedSteps; }
double Clock::fixedTime() { return timeOfStep(now.fixedSteps); }
uint64_t Clock::frame() { return now.frame; }
float Clock::timeScale() { return now.scale; }
void Clock::setTimeScale(float scale) { now.scale = std::max(scale, 0.f); }
double Clock::realTime() {
  return current && current->IsDriven() ? now.unscaledTime : seconds(Steady::now() - now.start);
}
uint64_t Clock::elapsedMilliseconds() { return static_cast<uint64_t>(realTime() * 1000); }

Loop::Loop(Pace pace) : _pace(pace) {
  if (current) throw InvalidOperationError("There is a loop already");
  now = {};
  current = this;
}

Loop::~Loop() {
  while (!Scenes::loaded().empty()) Scenes::unload(*Scenes::loaded().front());
  freeDestroyed();
  Detail::TaskFrame::CancelAll();
  Scheduler::clear();
  Background::clear();
  freeDestroyed();
  current = nullptr;
}

Loop& Loop::Get() {
  if (!current) throw InvalidOperationError("There is no loop");
  return *current;
}

bool Loop::IsRunning() { return current; }

void Loop::Step(double elapsed) {
  ++now.frame;
  now.unscaledDeltaTime = static_cast<float>(elapsed);
  now.deltaTime = now.unscaledDeltaTime * now.scale;
  now.unscaledTime += elapsed;
  now.time += elapsed * now.scale;

  Devices();
  startNew();
  // A step may stop the game, and then the rest of them waits.
  while (now.scale > 0 && timeOfStep(now.fixedSteps + 1) <= now.time) {
    ++now.fixedSteps;
    Lifecycle::FixedUpdate();
    FixedStep();
    Scheduler::stepFixed();
    startNew();
  }
  Lifecycle::Update();
  Update();
  Background::deliver(IsDriven());
  Scheduler::stepFrame();
  startNew();
  Lifecycle::LateUpdate();
  LateUpdate();
  startNew();  // so that nothing is drawn unprepared
  Layout();
  Scheduler::stepEndOfFrame();
  Drawing();
  FrameEnd();
  freeDestroyed();
}

void Loop::Step() {
  if (IsDriven()) return Step(Clock::drivenFrame);
  double rate = _focused ? _targetFrameRate : unfocusedFrameRate;
  if (_displayRate > 0) rate = rate > 0 ? std::min(rate, _displayRate) : _displayRate;
  if (rate > 0) {
    std::this_thread::sleep_until(
        now.lastFrame + std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(1. / rate)));
  }
  const auto time = Steady::now();
  const double elapsed = seconds(time - std::exchange(now.lastFrame, time));
  Step(std::min(elapsed, static_cast<double>(Clock::longestFrame)));
}

void Loop::Run() {
  while (!_quitting) Step();
  Lifecycle::TellQuit();
}

void Loop::SetFocused(bool focused) {
  if (focused == std::exchange(_focused, focused)) return;
  Lifecycle::TellFocus(focused);
}

}  // namespace Engine
