#include "ui/kit/Focus.h"

namespace UI {

void HoverTrigger::Awake() {
  Show(false);
  AContextableComponent::Awake();
}

void HoverTrigger::Show(bool isShown) {
  if (_hover) _hover->SetActive(isShown);
}

bool HoverTrigger::KeepsFocus() const {
  return _focusInactiveContext && GetUIContext() && !GetUIContext()->HasPointer();
}

void HoverTrigger::OnEnterContext() {
  if (IsActive()) Show(true);
}

void HoverTrigger::OnExitContext() {
  if (!IsActive() || !KeepsFocus()) Show(false);
}

bool HoverTrigger::OnBecameActive() {
  if (IsContextActive() || KeepsFocus()) Show(true);
  return false;
}

bool HoverTrigger::OnBecameInactive() {
  Show(false);
  return false;
}

bool HoverTrigger::On(InputRouting::SourceChangedData& source) {
  if (!source.hasPointer) {
    if (IsActive()) Show(true);
  } else if (!IsContextActive()) {
    Show(false);
  }
  return false;
}

void FocusGroup::SetCurrent(std::vector<IFocusable*> focusables) {
  Unfocus();
  for (IFocusable* focusable : focusables) _focusables.emplace_back(focusable);
  Focus();
}

}  // namespace UI
