#include "input/routing/InteractionRouter.h"

namespace ScenoComponents {

void InteractionRouter::Start() {
  _hasStarted = true;
  for (IInteractable* control : GetObject().GetComponentsInChildren<IInteractable>(true)) Add(*control, false);
}

void InteractionRouter::OnDestroy() {
  for (const auto& container : _interactables)
    if (IContextable* element = IContextable::Of(container.Get())) element->PublishDown(RouteData{nullptr});
}

void InteractionRouter::Add(IInteractable& control, bool includeInactive) {
  if (!control.HasInput(GetData())) return;
  SceneObject& container = dynamic_cast<Engine::Component&>(control).GetObject();
  if (std::ranges::find(_interactables, &container) != _interactables.end()) return;
  IContextable* element = IContextable::Of(&container);
  if (!element || !IsWithinContext(container, includeInactive)) return;
  _interactables.emplace_back(&container);
  element->PublishDown(RouteData{this});
}

void InteractionRouter::On(Handleable<HierarchyChangedData>& routed) {
  const auto& [state, registree, forcedTriggering] = routed.data;
  std::erase(_interactables, nullptr);
  if (!_hasStarted || state == HierarchyChangedData::Removed || !registree || !registree->IsInside(GetObject())) return;
  for (IInteractable* control : registree->GetComponents<IInteractable>()) Add(*control, forcedTriggering);
}

IContextable* InteractionRouter::FindCurrent() const {
  SceneObject* current = GetUIContext() ? GetUIContext()->GetCurrent() : nullptr;
  const bool isKnown = current && std::ranges::find(_interactables, current) != _interactables.end();
  return isKnown ? IContextable::Of(current) : nullptr;
}

void InteractionRouter::On(Handleable<InputData>& routed) {
  if (routed.handled || routed.data.actionId != _actionId || _actAsHotkey || !IsContextActive()) return;
  if (IContextable* element = FindCurrent()) routed.handled = element->PublishDown(PressData{routed.data.state});
}

// --- As a hotkey

bool InteractionRouter::IsActive() const {
  if (!_actAsHotkey || !IsContextActive() || !GetObject().IsActiveInHierarchy()) return false;
  const IContextable* element = FindCurrent();
  return element && element->GetObject().IsActiveInHierarchy();
}

void InteractionRouter::Relay(PressData press) {
  if (IContextable* element = FindCurrent()) element->PublishDown(press);
}

void InteractionRouter::Reset() {
  if (IContextable* element = FindCurrent()) element->PublishDown(ResetStateData{&element->GetObject()});
}

}  // namespace ScenoComponents
