#include "engine/canvas/Selectable.h"

#include "engine/loop/Clock.h"
#include "engine/scene/Keyframes.h"

namespace Engine {

void Selectable::Awake() {
  if (!target) target = TryGetComponent<Graphic>();
}

void Selectable::OnEnable() {
  Renew();
  const Interface* interface = Interface::Get();
  _isSelected = interface && interface->GetSelected() == &GetObject();
  _state = FindState();
  OnStateChanged(_state, true);
}

void Selectable::Renew() {
  _novelty.Renew();
  DropPress();
}

void Selectable::DropPress() {
  if (Interface* interface = Interface::Get()) interface->DropPresses(GetObject());
}

void Selectable::OnDisable() { _isOver = _isHeld = _isSelected = false; }

void Selectable::SetInteractable(bool value) {
  if (std::exchange(interactable, value) != value && lastChoice != Clock::frame()) Renew();
  if (!value) _isHeld = false;  // or it would show as pressed when it works again
  Refresh();
}

void Selectable::SetSprites(const ControlSprites& value) {
  sprites = value;
  if (IsActiveAndEnabled()) OnStateChanged(_state, true);
}

void Selectable::Select() {
  if (Interface* interface = Interface::Get()) interface->Select(&GetObject());
}

void Selectable::OnPointerEnter(const PointerEvent&) {
  _isOver = true;
  Refresh();
}

void Selectable::OnPointerExit(const PointerEvent&) {
  _isOver = false;
  Refresh();
}

bool Selectable::OnPointerDown(const PointerEvent& event) {
  if (event.button == PointerButton::Left) {
    _isHeld = true;
    Refresh();
  }
  return true;
}

void Selectable::OnPointerUp(const PointerEvent& event) {
  if (event.button != PointerButton::Left) return;
  _isHeld = false;
  Refresh();
}

void Selectable::OnSelect() {
  _isSelected = true;
  Refresh();
}

void Selectable::OnDeselect() {
  _isSelected = false;
  Refresh();
}

ControlState Selectable::FindState() const {
  if (!interactable) return ControlState::Disabled;
  if (_isHeld) return ControlState::Pressed;
  if (_isSelected) return ControlState::Selected;
  return _isOver ? ControlState::Highlighted : ControlState::Normal;
}

void Selectable::Refresh() {
  const ControlState state = FindState();
  if (!IsActiveAndEnabled() || std::exchange(_state, state) == state) return;
  OnStateChanged(state, false);
}

void Selectable::OnStateChanged(ControlState state, bool) {
  if (transition == Transition::Animation) {
    auto* controller = TryGetComponent<KeyframeController>();
    if (!controller) return;
    for (const auto& other : enumMembers<ControlState>) controller->ResetTrigger(other.name);
    return controller->SetTrigger(std::string(enumName(state)));
  }
  if (!target) return;
  const auto index = static_cast<size_t>(state);
  if (transition == Transition::Tint) {
    target->tint =
        std::array{colours.normal, colours.highlighted, colours.pressed, colours.selected, colours.disabled}[index];
  } else if (transition == Transition::SpriteSwap) {
    if (auto* image = dynamic_cast<Image*>(target.Get()))
      image->SetStateSprite(std::array<const Sprite*, 5>{nullptr, sprites.highlighted, sprites.pressed,
                                                         sprites.selected, sprites.disabled}[index]);
  }
}

}  // namespace Engine
