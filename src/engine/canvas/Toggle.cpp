#include "engine/canvas/Toggle.h"

#include "engine/loop/Clock.h"

namespace Engine {

void Toggle::Awake() {
  Selectable::Awake();
  Show();
}

void Toggle::OnEnable() {
  Selectable::OnEnable();
  if (group) group->Add(*this);
}

void Toggle::OnDisable() {
  Selectable::OnDisable();
  if (group) group->Remove(*this);
}

void Toggle::SetGroup(ToggleGroup* value) {
  if (group == value) return;
  if (group) group->Remove(*this);
  group = value;
  if (value && IsActiveAndEnabled()) value->Add(*this);
}

bool Toggle::OnPointerClick(const PointerEvent& event) {
  if (CanAct(event)) SetIsOn(!isOn);
  return true;
}

void Toggle::Set(bool value, bool tells) {
  if (value == isOn) return;
  const bool isGrouped = group && group->IsActiveAndEnabled() && IsActiveAndEnabled();
  if (!value && isGrouped && group->GetActive() == this) return;
  isOn = value;
  if (isGrouped) lastChoice = Clock::frame();
  Show();
  const Ref<Toggle> self = this;
  if (value && isGrouped) group->TurnOffOthers(*this, tells);
  if (tells && self) valueChanged(value);
}

void Toggle::Show() {
  if (checkmark) checkmark->SetEnabled(isOn);
}

ToggleGroup* ToggleGroup::Of(const SceneObject* object) {
  const auto* toggle = object ? object->TryGetComponent<Toggle>() : nullptr;
  return toggle ? toggle->GetGroup() : nullptr;
}

Toggle* ToggleGroup::GetActive() const {
  const auto on = std::ranges::find_if(_toggles, [](const Ref<Toggle>& toggle) { return toggle && toggle->isOn; });
  return on == _toggles.end() ? nullptr : on->Get();
}

void ToggleGroup::Start() {
  if (!_toggles.empty() && !GetActive()) _toggles.front()->SetIsOn(true);
}

void ToggleGroup::Add(Toggle& toggle) {
  if (std::ranges::find(_toggles, Ref(&toggle)) == _toggles.end()) _toggles.emplace_back(&toggle);
  if (toggle.isOn) TurnOffOthers(toggle, true);
}

void ToggleGroup::Remove(Toggle& toggle) { std::erase(_toggles, Ref(&toggle)); }

void ToggleGroup::TurnOffOthers(Toggle& on, bool tells) {
  for (const Ref<Toggle>& other : std::vector(_toggles)) {
    if (!other || other == &on || !other->isOn) continue;
    other->isOn = false;
    other->Show();
    if (tells) other->valueChanged(false);
  }
}

}  // namespace Engine
