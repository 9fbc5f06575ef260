#include "engine/canvas/Button.h"

namespace Engine {

bool Button::OnPointerClick(const PointerEvent& event) {
  if (CanAct(event)) clicked();
  return true;
}

}  // namespace Engine
