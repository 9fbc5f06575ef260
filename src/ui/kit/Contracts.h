#pragma once
// What the controls of the game's interface promise to those who dress and drive them.

#include "core/Global.h"
#include "engine/Event.h"

namespace UI {

using Global::UI::InteractableBits;
using Global::UI::SelectionState;

// A control that tells what it looks like, for components that recolour, move or sound with it.
class ICSelectable {
 public:
  Engine::Event<> onActive, onHover, onPressed, onDisabled;

  // Raises the event of a state. `isDressed`: something besides the control's own picture follows it; otherwise only
  // the way back to normal is told.
  void ApplySelectionState(SelectionState state, bool isDressed);

 protected:
  ~ICSelectable() = default;
};

// Shows what a pointer over it would show.
class IFocusable {
 public:
  virtual void Focus() = 0;
  virtual void Unfocus() = 0;

 protected:
  ~IFocusable() = default;
};

class IInteractable {
 public:
  virtual bool CanBeInteracted() const = 0;
  virtual bool IsPressed() const = 0;
  // Several may forbid the use of a control, each by a bit of its own. It can be used while all bits are on.
  virtual void SetInteractable(bool enable, InteractableBits bits) = 0;
  virtual void Press() = 0;
  virtual void Release() = 0;

 protected:
  ~IInteractable() = default;
};

class ISingleInteractable : public IInteractable, public IFocusable {
 public:
  virtual void Interact() = 0;
};

// Does different things for different actions.
class IMultiInteractable : public IInteractable, public IFocusable {
 public:
  virtual const std::vector<int32_t>& GetActionIDs() const = 0;
  virtual void Interact(int32_t action) = 0;
};

// Acts only after it was held for a while.
class IHoldable {
 protected:
  ~IHoldable() = default;
};

}  // namespace UI
