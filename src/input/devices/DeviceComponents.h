#pragma once
// Scene components that follow the kind of device the player uses.

#include "ecs/World.h"
#include "input/routing/AContextableComponent.h"

namespace InputRouting {

// The base of those that look different from device to device.
class ActionOnDeviceChange : public Engine::Component {
 public:
  void OnEnable() override;
  void OnDestroy() override;
  void DeviceChanged(Device device);

 protected:
  // Whenever the device changes, also while the component is off, and each time it is switched on.
  virtual void OnDeviceChange(Device device) = 0;

  Device _currentDevice = Device::None;

 private:
  Engine::Subscription _worldSub, _deviceSub;

  BINDABLE(ActionOnDeviceChange, Component, DeviceChanged)
};

// Shows some objects only for certain devices, and others only for all the rest.
class SetActiveOnDevice final : public ActionOnDeviceChange {
 protected:
  void OnDeviceChange(Device device) override;

 private:
  struct SceneObjectByDevice {
    Device device;  // any of these
    Ref<SceneObject> go;
  };
  std::vector<SceneObjectByDevice> _active, _inactive;

  EDITOR(SetActiveOnDevice, ActionOnDeviceChange, _active, _inactive)
};

// Selects an element when the player takes up a certain kind of device: take it where pads begin elsewhere.
class ResetSelectionOnSwitch final : public AContextableComponent, public IComponent<SourceChangedData> {
 public:
  bool On(SourceChangedData& change) override;

 private:
  bool _onlyForActiveContext = false;
  Device _resetForDevice = Device::None;       // any of these
  OptionalRef<SceneObject> _resetToContainer;  // else the context's default

  EDITOR(ResetSelectionOnSwitch, AContextableComponent, _onlyForActiveContext, _resetForDevice, _resetToContainer)
};

}  // namespace InputRouting
