#pragma once
// The base of components that take part in their screen's tree of contexts (UIContext.h). Those that have another base,
// like buttons, implement IComponent<> and register with their object's commutator.

#include "input/routing/SceneObjectCommutator.h"

namespace InputRouting {

class AContextableComponent : public Engine::Component, public IComponent<> {
 public:
  void Awake() override;  // joins its object's commutator: call it first

  SceneObjectCommutator& GetCommutator() const { return *_commutator; }
  UIContext* GetUIContext() const { return _commutator->GetContext(); }  // none outside of all
  bool IsContextActive() const { return _commutator->IsContextActive(); }
  bool IsActive() const { return _commutator->IsActive(); }  // its object is the selected one

 protected:
  // Whether an object stands in the same context, and in none further in.
  bool IsWithinContext(const SceneObject& object, bool includeInactive) const {
    return GetUIContext() && GetUIContext()->LocatedWithinContext(object, includeInactive);
  }

  // To the whole tree, to its context, or only to its own object. True when somebody claimed the datum.
  template <class D>
  bool PublishUp(D&& data) const {
    return _commutator->PublishUp(std::forward<D>(data));
  }
  template <class D>
  bool PublishDown(D&& data) const {
    return GetUIContext() && GetUIContext()->PublishDown(std::forward<D>(data));
  }
  template <class D>
  bool PublishDownLocal(D&& data) const {
    return _commutator->PublishDown(std::forward<D>(data));
  }

 private:
  Ref<SceneObjectCommutator> _commutator;
};

}  // namespace InputRouting
