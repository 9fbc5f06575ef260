#pragma once
// Another way of keys and pads to the controls of a screen, beside its tree of contexts: the controller sends them here
// if the screen carries a UIScreenInput. Groups of elements lead from one to the next, the element that is reached is
// focused, and tables say which control answers which action. Give a control to one of the two ways only, or it acts
// twice. Take this one for a screen whose keys change with the group that the selection stands in.

#include "engine/canvas/Selectable.h"
#include "input/routing/Navigation.h"
#include "ui/kit/Focus.h"
#include "worlds/Screens.h"

namespace UI {

using Global::NavigationDirection;
using Global::NavigationZone;

class UIScreenController;

// --- Where the selection is

class ANavigationNode : public Engine::Component, public InputRouting::Neighbours<ANavigationNode> {
 public:
  SceneObject& GetContainer() const override { return GetObject(); }
  virtual bool CanNavigateTo() = 0;
  virtual void NavigateTo() {}
  virtual bool Navigate(NavigationDirection direction, NavigationZone zone) = 0;  // true: the selection has moved
  virtual ANavigationNode* GetCurrent() = 0;                                      // the element itself
  ANavigationNode* FindNext(NavigationDirection direction);                       // that can be navigated to

  EDITOR(ANavigationNode, Component, _left, _right, _up, _down, _previous, _next)
};

class NavigationElement final : public ANavigationNode {
 public:
  bool CanNavigateTo() override { return GetObject().IsActiveInHierarchy(); }
  bool Navigate(NavigationDirection, NavigationZone) override { return false; }
  ANavigationNode* GetCurrent() override { return this; }
  EDITOR(NavigationElement, ANavigationNode)
};

class NavigationGroup : public ANavigationNode {
 public:
  void SetCurrent(ANavigationNode* value);
  Engine::Event<ANavigationNode*> OnCurrentChange;

  bool CanNavigateTo() override;  // may choose another element
  void NavigateTo() override;
  bool Navigate(NavigationDirection direction, NavigationZone zone) override;
  ANavigationNode* GetCurrent() override { return _current ? _current->GetCurrent() : nullptr; }

 private:
  OptionalRef<ANavigationNode> _default;
  NavigationDirection _groupDirection = NavigationDirection::None;  // where it looks for one that is there
  bool _resettable = false;                                         // begins at the default each time

  Ref<ANavigationNode> _current;
  EDITOR(NavigationGroup, ANavigationNode, _default, _groupDirection, _resettable)
};

class RootNavigationGroup final : public NavigationGroup {
 public:
  bool IsNavigatedInZone(NavigationZone zone) const { return (zone & ~_zones) == NavigationZone::None; }
  bool Navigate(NavigationDirection direction, NavigationZone zone) override {
    return IsNavigatedInZone(zone) && NavigationGroup::Navigate(direction, zone);
  }

 private:
  NavigationZone _zones = NavigationZone::Zone1;
  EDITOR(RootNavigationGroup, NavigationGroup, _zones)
};

// --- What keys do to it

// One key may be bound to a control that is tapped and one that is held: the time it stays down decides.
class InteractionGroup final : public Engine::Component {
 public:
  void Press(int32_t action);
  void Release(int32_t action);
  void LetGo();                                  // without effect
  void SetCurrent(IInteractable* interactable);  // none: it stays as it was

 private:
  static constexpr float PRESS_THRESHOLD = 0.3f;  // seconds
  using Controls = std::map<InputRouting::InteractionCommands, Ref<Engine::Selectable>>;

  IInteractable* FindIn(const Controls& controls, int32_t action) const;
  std::vector<Ref<IInteractable>> FindFor(int32_t action) const;  // the current one first
  bool IsShared(int32_t action) const;
  void PassThreshold();

  Controls _customInteractions, _customHoldInteractions;

  Ref<IInteractable> _current;
  std::vector<int32_t> _currentCommands;
  int32_t _lastPressed = -1;
  bool _isHeld = false;  // beyond the threshold
  Engine::RoutineHandle _threshold;
  EDITOR(InteractionGroup, Component, _customInteractions, _customHoldInteractions)
};

// A dependent screen explains what its selection stands on only while it is the one that the player navigates.
class UIScreenInput final : public Engine::Component {
 public:
  void Setup(const UIScreenController& controller);
  void Enable(bool enabled);
  Engine::Event<bool> OnEnabledChanged;

  void Press(int32_t action);
  void Release(int32_t action);
  void LetGo();
  void Navigate(NavigationDirection direction, NavigationZone zone);
  void RefreshNavigation();
  bool IsNavigatedInZone(NavigationZone zone) const {
    return _navigationGroup && _navigationGroup->IsNavigatedInZone(zone);
  }

 private:
  void TakeCurrent();

  OptionalRef<RootNavigationGroup> _navigationGroup;
  OptionalRef<InteractionGroup> _interactionGroup;
  Global::UI::ScreenType _dependentScreenType = Global::UI::ScreenType::None;  // whose input follows this one's

  Ref<UIScreenInput> _dependentInput;
  FocusGroup _focusGroup;
  bool _isEnabled = false;
  EDITOR(UIScreenInput, Component, _navigationGroup, _interactionGroup, _dependentScreenType)
};

}  // namespace UI
