#pragma once
// A control that is on or off, and groups of which one is on.

#include "engine/canvas/Selectable.h"
#include "engine/scene/BoundEvent.h"

namespace Engine {

class ToggleGroup;

class Toggle : public Selectable {
 public:
  OptionalRef<Graphic> checkmark;  // shown while it is on
  BoundEvent<bool> valueChanged;

  bool IsOn() const { return isOn; }
  // In a group, the one that is on stays on until another one takes its place.
  void SetIsOn(bool value) { Set(value, true); }
  void SetIsOnQuietly(bool value) { Set(value, false); }
  ToggleGroup* GetGroup() const { return group.Get(); }
  void SetGroup(ToggleGroup* value);

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  bool OnPointerClick(const PointerEvent& event) override;

 private:
  friend class ToggleGroup;
  void Set(bool value, bool tells);
  void Show();

  bool isOn = false;
  OptionalRef<ToggleGroup> group;

  EDITOR(Toggle, Selectable, isOn, group, checkmark, valueChanged)
  BINDABLE(Toggle, Selectable, SetIsOn)
};

// Keeps exactly one of its active toggles on.
class ToggleGroup : public Component {
 public:
  // The group of which an object is a toggle, or none.
  static ToggleGroup* Of(const SceneObject* object);

  Toggle* GetActive() const;
  // In the order in which they came.
  const std::vector<Ref<Toggle>>& GetToggles() const { return _toggles; }

  void Start() override;

 private:
  friend class Toggle;
  void Add(Toggle& toggle);
  void Remove(Toggle& toggle);
  void TurnOffOthers(Toggle& on, bool tells);

  std::vector<Ref<Toggle>> _toggles;
  EDITOR(ToggleGroup, Component)
};

}  // namespace Engine
