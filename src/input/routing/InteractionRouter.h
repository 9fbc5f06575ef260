#pragma once
// Lets one action work on whatever element of its context is selected. The controls below it that answer the action
// leave that to the router. As a hotkey it takes the action from the HotkeyRouter above it, which tells taps from long
// presses. Take it for a second key that does something to every element of a list, such as selling it.

#include "input/routing/Hotkeys.h"
#include "input/routing/IInteractable.h"

namespace ScenoComponents {

class InteractionRouter final : public AContextableComponent,
                                public IDataRouter<InputData>,
                                public IDataRouter<HierarchyChangedData>,
                                public IHotkey {
 public:
  void Start() override;
  void OnDestroy() override;
  void On(Handleable<InputData>& routed) override;
  void On(Handleable<HierarchyChangedData>& routed) override;

  bool IsActive() const override;
  ActionData GetData() const override { return {static_cast<InteractionCommands>(_actionId), _isLongPress}; }
  bool GetInteract() const override { return true; }
  SceneObject* GetInteractableContainer() const override { return &GetObject(); }
  void Relay(PressData press) override;
  void Reset() override;

 private:
  void Add(IInteractable& control, bool includeInactive);
  // The selected element, if it is one of those that answer.
  IContextable* FindCurrent() const;

  int32_t _actionId = static_cast<int32_t>(InteractionCommands::Interact);
  bool _isLongPress = false;
  bool _actAsHotkey = false;

  std::vector<Ref<SceneObject>> _interactables;
  bool _hasStarted = false;

  EDITOR(InteractionRouter, AContextableComponent, _actionId, _isLongPress, _actAsHotkey)
};

}  // namespace ScenoComponents
