#pragma once
// Things that go from one state to another and back, and turn round on the way when they are asked to: rectangles that
// grow, and objects that slide out. They move while the game stands still.
//
//   "DynamicResizer": { "_resizeWidth": 200, "_resized": "@table/body SetActive true" }

#include "engine/canvas/Rect.h"
#include "engine/loop/Tween.h"
#include "engine/scene/BoundEvent.h"
#include "ui/kit/LocalizationRouter.h"

namespace UI {

class TwoWayMotion {
 protected:
  enum Phase { Back, GoingOut, Out, GoingBack };

  ~TwoWayMotion() = default;
  void GoOut();
  void GoBack();
  void Turn();

  virtual Engine::Tween Begin(bool out) = 0;  // the way out, or back
  virtual void End(bool out) = 0;

  Phase _phase = Back;
  Engine::Tween _tween;

 private:
  void Go(bool out);
};

// Its rectangle grows to a size and back. A side without one takes it from the children.
class ADynamicResizer : public InputRouting::AContextableComponent,
                        public InputRouting::IComponent<LocalizationData>,
                        private TwoWayMotion {
 public:
  enum class State { Reverted, Resizing, Resized, Reverting };

  void Run() { Turn(); }
  void RunResize() { GoOut(); }
  void RevertResize() { GoBack(); }
  // What its size follows from has changed: goes to that of its state.
  virtual void InStateResize();

  State GetCurrentState() const { return static_cast<State>(_phase); }
  virtual glm::vec2 GetInitialSize() const { return _originalSize; }

  void Awake() override;
  bool On(LocalizationData& language) override;

 protected:
  Engine::Ref<Engine::Rect> _rect;

 private:
  Engine::Tween Begin(bool out) override;
  void End(bool out) override;
  glm::vec2 GetTargetSize() const;
  Engine::Tween ResizeTo(glm::vec2 size, float seconds);

  float _resizeTime = 0.25f;  // seconds
  float _resizeWidth = 0, _resizeHeight = 0;
  Engine::BoundEvent<> _startResizing, _resized, _startReverting, _reverted;
  glm::vec2 _originalSize{0};
  Engine::Tween _inStateTween;

  EDITOR(ADynamicResizer, AContextableComponent, _resizeTime, _resizeWidth, _resizeHeight, _startResizing, _resized,
         _startReverting, _reverted)
  BINDABLE(ADynamicResizer, AContextableComponent, Run, RunResize, RevertResize, InStateResize)
};

class DynamicResizer final : public ADynamicResizer {
  EDITOR(DynamicResizer, ADynamicResizer)
};

// Slides by an offset and back. Without one it is the size of its rectangle; `_multBySize`: the offset counts in sizes.
class PositionShifter final : public Engine::Component, private TwoWayMotion {
 public:
  enum class State { ShiftedIn, ShiftingOut, ShiftedOut, ShiftingIn };

  void ReShift() { Turn(); }
  void ShiftOut() { GoOut(); }
  void ShiftIn() { GoBack(); }

  State GetCurrentState() const { return static_cast<State>(_phase); }

  void Awake() override;

 private:
  Engine::Tween Begin(bool out) override;
  void End(bool out) override;
  glm::vec3 GetShift() const;

  float _resizeTime = 0.25f;  // seconds
  glm::vec3 _shiftSize{0};
  bool _multBySize = false;
  Engine::BoundEvent<> _startShiftingOut, _shiftedOut, _startShiftingIn, _shiftedIn;
  glm::vec3 _originalPosition{0};

  EDITOR(PositionShifter, Component, _resizeTime, _shiftSize, _multBySize, _startShiftingOut, _shiftedOut,
         _startShiftingIn, _shiftedIn)
  BINDABLE(PositionShifter, Component, ReShift, ShiftOut, ShiftIn)
};

}  // namespace UI
