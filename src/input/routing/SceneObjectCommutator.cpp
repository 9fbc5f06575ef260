#include "input/routing/SceneObjectCommutator.h"

#include "ecs/ListPool.h"

namespace InputRouting {

namespace {

// Whether one of them claims it. All of them hear of it; some may come or go meanwhile.
template <class Tell>
bool anyOf(const std::vector<Ref<IComponent<>>>& components, Tell&& tell) {
  const auto all = Core::ListPool<Ref<IComponent<>>>::Claim(components);
  bool isClaimed = false;
  for (const Ref<IComponent<>>& component : *all)
    if (component) isClaimed |= tell(*component);
  return isClaimed;
}

}  // namespace

IContextable* IContextable::Of(const SceneObject* object) {
  if (!object) return nullptr;
  if (auto* commutator = object->TryGetComponent<SceneObjectCommutator>()) return commutator;
  return object->TryGetComponent<UIContext>();
}

SceneObjectCommutator& SceneObjectCommutator::For(SceneObject& object) {
  auto* own = object.TryGetComponent<SceneObjectCommutator>();
  return own ? *own : object.AddComponent<SceneObjectCommutator>();
}

void SceneObjectCommutator::Awake() { Join(GetObject().GetComponentInParent<UIContext>(), false); }

// On an inactive object it comes before Awake.
void SceneObjectCommutator::Register(IComponent<>& component) {
  Join(GetObject().GetComponentInParent<UIContext>(), true);
  std::erase(_components, nullptr);
  if (std::ranges::find(_components, &component) != _components.end()) return;
  _components.emplace_back(&component);
  _watchesTree |= dynamic_cast<IDataRouter<HierarchyChangedData>*>(&component) ||
                  dynamic_cast<IComponent<HierarchyChangedData>*>(&component);
  if (IsContextActive()) component.OnEnterContext();
  if (_isActive) component.OnBecameActive();
}

void SceneObjectCommutator::Deliver(AHandleable& routed) {
  if (routed.isForFew && !_watchesTree) return;
  if (const auto* selection = routed.As<BecomeActiveData>()) {
    routed.handled = routed.handled || On(*selection);
    if (routed.handled) return;
  }
  const bool isClaimed = anyOf(_components, [&](IComponent<>& component) { return routed.OfferTo(component); });
  routed.handled |= isClaimed;
}

// Selections outside of its context leave it as it is.
bool SceneObjectCommutator::On(const BecomeActiveData& change) {
  const bool isSelected = change.applicant == &GetObject();
  const bool isNew = isSelected != _isActive;
  if (!isSelected) {
    const SceneObject* selected = change.applicant.Get();
    const UIContext* context = GetContext();
    if (!isNew || !selected || !context || !selected->IsInside(context->GetObject())) return false;
  }
  _isActive = isSelected;
  return anyOf(_components, [&](IComponent<>& component) {
    if (!isSelected) return component.OnBecameInactive();
    return isNew ? component.OnBecameActive() : component.OnReselected();
  });
}

void SceneObjectCommutator::OnEnterContext() {
  if (std::exchange(_isContextActive, true)) return;
  anyOf(_components, [](IComponent<>& component) { return component.OnEnterContext(), false; });
}

void SceneObjectCommutator::OnExitContext() {
  if (!std::exchange(_isContextActive, false)) return;
  anyOf(_components, [](IComponent<>& component) { return component.OnExitContext(), false; });
}

}  // namespace InputRouting
