#pragma once
// What stands under the pointer without being a control.

#include "engine/scene/BoundEvent.h"
#include "engine/scene/Component.h"
#include "input/routing/Pointer.h"

namespace UI {

using ScenoComponents::InputState;

// Keeps the pointer from everything behind it: a panel over a battle, an area that a tutorial has closed.
class RaycastBlocker : public Engine::Component,
                       public ScenoComponents::ICursorProvider,
                       public ScenoComponents::IOverHandler,
                       public ScenoComponents::IEnterHandler,
                       public ScenoComponents::IExitHandler,
                       public ScenoComponents::ILeftClickHandler {
 public:
  bool OverridesUI() const override { return true; }
  bool IsExclusive() const override { return true; }
  Global::UI::CursorType GetCursor() const override { return _replaceCursor; }
  bool OnOver(InputState&) override { return true; }
  void OnEnter(InputState&) override {}
  void OnExit(InputState&) override {}
  bool OnLeftDown(InputState&) override { return true; }
  bool OnLeftClick(InputState&) override { return true; }

 private:
  Global::UI::CursorType _replaceCursor = Global::UI::CursorType::None;
  EDITOR(RaycastBlocker, Component, _replaceCursor)
};

// Does something when it is clicked. As long as nobody listens, clicks go to what lies behind. Take it for what isn't
// to look like a control, and can't be reached by keys.
class ClickHandler final : public Engine::Component, public ScenoComponents::ILeftClickHandler {
 public:
  bool OnLeftDown(InputState&) override { return _onClick.IsHeard(); }
  bool OnLeftClick(InputState&) override {
    _onClick();
    return true;
  }

 private:
  Engine::BoundEvent<> _onClick;
  EDITOR(ClickHandler, Component, _onClick)
};

}  // namespace UI
