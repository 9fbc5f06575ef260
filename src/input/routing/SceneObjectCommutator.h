#pragma once
// Speaks for an element in its context: hands what reaches it to all components of its scene object, and tells them
// when the element is selected. Objects get one with their first AContextableComponent.

#include "input/routing/UIContext.h"

namespace InputRouting {

class SceneObjectCommutator final : public IContextable {
 public:
  // The object's own. It gets one when it has none.
  static SceneObjectCommutator& For(SceneObject& object);

  bool IsActive() const { return _isActive; }  // the selected one of its context

  // The component is told at once how things stand. It leaves by itself when it is destroyed.
  void Register(IComponent<>& component);

  void Awake() override;

 private:
  void Deliver(AHandleable& routed) override;
  void OnEnterContext() override;
  void OnExitContext() override;
  bool On(const BecomeActiveData& change);

  std::vector<Ref<IComponent<>>> _components;  // in the order in which they came
  bool _isActive = false;
  bool _watchesTree = false;  // one of them hears who joins and leaves

  EDITOR(SceneObjectCommutator, Component)
};

}  // namespace InputRouting
