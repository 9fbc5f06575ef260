#pragma once
// Keys that act on one element of a screen, wherever the selection is. A Hotkey stands on the element and names its
// key; a HotkeyRouter above, in the same context, turns that key's presses into presses of the element:
//
//   { "template": "UI/Button", "name": "back", "Hotkey": { "_hotkeyId": "Cancel" } }
//
// One key may have a second hotkey for a long press. A tap then means the first; holding the key lets go of the first
// and presses the second.

#include "engine/canvas/Selectable.h"
#include "input/routing/AContextableComponent.h"

namespace InputRouting {

class IHotkey {
 public:
  virtual bool IsActive() const = 0;
  virtual ActionData GetData() const = 0;
  virtual bool GetInteract() const = 0;  // it presses the element; else it only selects it
  virtual SceneObject* GetInteractableContainer() const = 0;
  // Press the element or release it, or let go of it without effect.
  virtual void Relay(PressData press) = 0;
  virtual void Reset() = 0;

 protected:
  ~IHotkey() = default;
};

class Hotkey : public AContextableComponent, public IHotkey {
 public:
  bool IsActive() const override;
  ActionData GetData() const override { return {_hotkeyId, _isLongPress}; }
  bool GetInteract() const override { return _interact; }
  SceneObject* GetInteractableContainer() const override { return &GetObject(); }
  void Relay(PressData press) override;
  void Reset() override;

 private:
  InteractionCommands _hotkeyId = InteractionCommands::Interact;
  bool _isLongPress = false;
  bool _interact = true;
  OptionalRef<Engine::Selectable> _dependsOn;  // works only while that one can be used
  Device _disableOnDevice = Device::None;      // on any of these

  EDITOR(Hotkey, AContextableComponent, _hotkeyId, _isLongPress, _interact, _dependsOn, _disableOnDevice)
};

// Acts on another element than the one it stands on: take it where the sign of a key stands apart from the control.
class HotkeyRelay final : public Hotkey {
 public:
  bool IsActive() const override { return _relayContextObject && Hotkey::IsActive(); }
  SceneObject* GetInteractableContainer() const override { return _relayContextObject.Get(); }

 private:
  Ref<SceneObject> _relayContextObject;
  EDITOR(HotkeyRelay, Hotkey, _relayContextObject)
};

class HotkeyRouter : public AContextableComponent,
                     public IDataRouter<InputData>,
                     public IDataRouter<HierarchyChangedData>,
                     public IDataRouter<ResetStateData> {
 public:
  void Start() override;
  void On(Handleable<InputData>& routed) override;
  void On(Handleable<HierarchyChangedData>& routed) override;
  void On(Handleable<ResetStateData>& routed) override;

 protected:
  virtual void Collect();

  std::vector<Ref<IHotkey>> _hotkeys;  // of several for one key, the first that is active counts

 private:
  friend class HotkeyRouterRepeater;

  void Add(IHotkey& hotkey, bool includeInactive);
  IHotkey* Find(int32_t action, bool isLongPress) const;
  bool Press(int32_t action);
  bool Release(int32_t action);
  void Press(IHotkey& hotkey) const;
  void Release(IHotkey& hotkey) const;
  void LetGo();
  Engine::Routine DecideOnLongPress();

  float _delayBeforeLongPressing = 0.15f;  // seconds

  bool _hasStarted = false;
  // What the key that is down acts on. While there are both, it is not decided yet, and only the first is pressed.
  Ref<IHotkey> _short, _long;
  Engine::RoutineHandle _decision;

  EDITOR(HotkeyRouter, AContextableComponent, _delayBeforeLongPressing)
};

// In a panel of its own: answers also the hotkeys of the router around it. Take it for keys that work in all panels.
class HotkeyRouterRepeater final : public HotkeyRouter {
 protected:
  void Collect() override;

 private:
  OptionalRef<HotkeyRouter> _parent;  // else the nearest above
  EDITOR(HotkeyRouterRepeater, HotkeyRouter, _parent)
};

}  // namespace InputRouting
