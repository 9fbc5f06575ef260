#pragma once
// Dots that come one by one and begin anew, on the text of the same object: something takes a while.

#include "engine/canvas/Text.h"
#include "engine/loop/Routine.h"

namespace UI {

class LoadingDotsAnimation final : public Engine::Component {
 public:
  void OnEnable() override;
  void OnDisable() override { _handle.Stop(); }

 private:
  Engine::Routine Run();

  int _maxCount = 3;
  float _moveTime = 0.2f;  // seconds from one to the next
  Engine::RoutineHandle _handle;
  EDITOR(LoadingDotsAnimation, Component, _maxCount, _moveTime)
};

}  // namespace UI
