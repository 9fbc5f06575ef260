#include "ui/kit/Focus.h"

namespace UI {

void HoverTrigger::Awake() {
  AContextableComponent::Awake();
  Refresh();
}

void HoverTrigger::SetHovered(bool isHovered) {
  _isHovered = isHovered;
  Refresh();
}

void HoverTrigger::Refresh() {
  const InputRouting::UIContext* context = GetUIContext();
  const bool isTouched = context && context->GetDevice() == InputRouting::Device::Touch;
  if (_hover) _hover->SetActive(!isTouched && (_isHovered || IsSelected()));
}

// A pointer that keys have taken the lead from doesn't tell that it leaves.
bool HoverTrigger::On(InputRouting::SourceChangedData& source) {
  return SetHovered(_isHovered && source.hasPointer), false;
}

bool HoverTrigger::IsSelected() const {
  const InputRouting::UIContext* context = GetUIContext();
  return IsActive() && context && context->IsScreenActive() &&
         (IsContextActive() || (_focusInactiveContext && !context->HasPointer()));
}

void FocusGroup::SetCurrent(std::vector<IFocusable*> focusables) {
  Unfocus();
  for (IFocusable* focusable : focusables) _focusables.emplace_back(focusable);
  Focus();
}

}  // namespace UI
