#include "ui/kit/HoldTimer.h"

namespace UI {

void HoldTimer::Start(Engine::Selectable& control, float seconds, std::function<void(float)> show) {
  _show = std::move(show);
  _seconds = seconds;
  _time = 0;
  _routine.Restart(
      &control, [this, &control] { return Run(control); }, Engine::Segment::RealTime);
}

Engine::Routine HoldTimer::Run(const Engine::Selectable& control) {
  while (_time < _seconds) {
    co_await Engine::Wait::frame();
    if (control.GetState() != Engine::ControlState::Pressed) co_return;
    _time += Engine::Routine::DeltaTime();
    _show(std::min(_time / _seconds, 1.f));
  }
}

}  // namespace UI
