#pragma once
// Several controls that take one place in a context, of which one is shown at a time: locked, unlocked, sold out. The
// block stands in the context for the one that is shown.

#include "ui/kit/CButton.h"

namespace UI {

template <class T>
class CSelectablesBlock
    : public Engine::Component,
      public ISelectableBlock,
      public InputRouting::IComponent<>,
      public InputRouting::IComponent<InputData, PressData, InputRouting::BecomeActiveData,
                                      InputRouting::ScreenActivationData, InputRouting::ResetStateData,
                                      InputRouting::InteractableBitsData> {
 public:
  const std::vector<Ref<T>>& GetSelectables() const { return _selectables; }
  // The last one that is shown.
  T* GetActive() const {
    T* active = nullptr;
    for (const Ref<T>& selectable : _selectables)
      if (selectable && selectable->GetObject().IsActive()) active = selectable.Get();
    return active;
  }
  Engine::Selectable* GetActiveSelectable() const override { return GetActive(); }

  void Awake() override {
    if (!_formExplicitly)
      for (const SceneObject* child : GetObject().GetChildren())
        if (T* selectable = child->template TryGetComponent<T>()) _selectables.emplace_back(selectable);
    OnListFormed();
    InputRouting::SceneObjectCommutator::For(GetObject()).Register(*this);
  }

  void OnEnterContext() override {
    for (const Ref<T>& selectable : _selectables) selectable->OnEnterContext();
  }
  void OnExitContext() override {
    for (const Ref<T>& selectable : _selectables) selectable->OnExitContext();
  }
  bool OnBecameActive() override {
    _isCurrent = true;
    T* active = GetActive();
    return active && active->OnBecameActive();
  }
  bool OnBecameInactive() override {
    _isCurrent = false;
    bool isClaimed = false;
    for (const Ref<T>& selectable : _selectables) isClaimed |= selectable->OnBecameInactive();
    return isClaimed;
  }
  bool On(InputData& input) override { return OfferToActive(input); }
  bool On(PressData& press) override { return OfferToActive(press); }
  bool On(InputRouting::BecomeActiveData& selection) override {
    T* active = GetActive();
    // The control is told that it was selected itself, and not the block.
    InputRouting::BecomeActiveData theirs = selection;
    if (active && selection.applicant == &GetObject()) theirs.applicant = &active->GetObject();
    return active && active->On(theirs);
  }
  bool On(InputRouting::ResetStateData& reset) override {
    if (!reset.applicant) return OfferToAll(reset);
    T* active = GetActive();
    InputRouting::ResetStateData theirs{active ? &active->GetObject() : nullptr};
    return active && active->On(theirs);
  }
  bool On(InputRouting::InteractableBitsData& bits) override { return OfferToAll(bits); }
  bool On(InputRouting::ScreenActivationData& screen) override { return OfferToAll(screen); }

 protected:
  virtual void OnListFormed() {}

  bool _formExplicitly = false;  // content names them; else they are the children
  std::vector<Ref<T>> _selectables;

 private:
  template <class D>
  bool OfferToActive(D& data) {
    T* active = GetActive();
    if (active && _isCurrent) active->OnBecameActive();  // it may have taken another one's place meanwhile
    return active && active->On(data);
  }
  template <class D>
  bool OfferToAll(D& data) {
    bool isClaimed = false;
    for (const Ref<T>& selectable : _selectables) isClaimed |= selectable && selectable->On(data);
    return isClaimed;
  }

  bool _isCurrent = false;  // the selected element of its context
};

class CButtonsBlock final : public CSelectablesBlock<CButton> {
 public:
  void Click() { _onClick(); }

 protected:
  void OnListFormed() override {
    for (const Ref<CButton>& button : _selectables) Keep(button->clicked.Subscribe([this] { Click(); }));
  }

 private:
  Engine::BoundEvent<> _onClick;  // whichever of them was clicked

  EDITOR(CButtonsBlock, Component, _formExplicitly, _selectables, _onClick)
  BINDABLE(CButtonsBlock, Component, Click)
};

}  // namespace UI
