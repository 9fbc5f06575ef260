#pragma once
// Measures how long a control is held down, for those that click only after a while.

#include "engine/canvas/Selectable.h"
#include "engine/loop/Routine.h"

namespace UI {

class HoldTimer {
 public:
  // For a press that has just begun. `show` hears how much of the time has passed, from 0 to 1.
  void Start(Engine::Selectable& control, float seconds, std::function<void(float)> show);
  bool IsOver() const { return _time >= _seconds; }

 private:
  Engine::Routine Run(const Engine::Selectable& control);

  std::function<void(float)> _show;
  float _seconds = 1, _time = 0;  // that it takes, and that have passed
  Engine::RoutineHandle _routine;
};

}  // namespace UI
