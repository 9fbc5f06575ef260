#pragma once
// A control that does something when it is clicked.
//
//   "Image": { "sprite": "UI/Kit/button", "kind": "Sliced" }, "Button": { "clicked": "@dialog Close" }

#include "engine/canvas/Selectable.h"
#include "engine/scene/BoundEvent.h"

namespace Engine {

class Button : public Selectable {
 public:
  BoundEvent<> clicked;

  // As a click of the left button does.
  void Click() { OnPointerClick({}); }

  bool OnPointerClick(const PointerEvent& event) override;

  EDITOR(Button, Selectable, clicked)
  BINDABLE(Button, Selectable, Click)
};

}  // namespace Engine
