#include "input/devices/DeviceComponents.h"

#include "data/Messages.h"
#include "worlds/WorldManager.h"

namespace InputRouting {

using Data::Components::InputSourceComponent;
using Data::Messages::InputSourceChangedMessage;
using Managers::WorldManager;

void ActionOnDeviceChange::OnEnable() {
  if (_worldSub) {
    if (_deviceSub) DeviceChanged(WorldManager::Get<InputSourceComponent>(Global::Worlds::INPUT).device);
    return;
  }
  _worldSub = WorldManager::SubscribeWorld(Global::Worlds::INPUT, [this](Norvec::World* input) {
    _deviceSub.Dispose();
    if (!input) return;
    _deviceSub = input->Subscribe<InputSourceChangedMessage>(
        [this](const InputSourceChangedMessage& message) { DeviceChanged(message.device); });
    DeviceChanged(input->Get<InputSourceComponent>().device);
  });
}

void ActionOnDeviceChange::OnDestroy() {
  _worldSub.Dispose();
  _deviceSub.Dispose();
}

void ActionOnDeviceChange::DeviceChanged(Device device) {
  _currentDevice = device;
  OnDeviceChange(device);
}

void SetActiveOnDevice::OnDeviceChange(Device device) {
  const auto covers = [device](Device mask) { return has(mask, device); };
  for (const auto& [mask, object] : _active)
    if (object) object->SetActive(covers(mask));
  for (const auto& [mask, object] : _inactive)
    if (object) object->SetActive(!covers(mask));
}

bool ResetSelectionOnSwitch::On(SourceChangedData& change) {
  if ((change.device & _resetForDevice) == Device::None || (_onlyForActiveContext && !IsContextActive())) return false;
  SceneObject* target = _resetToContainer.Get();
  if (!target && GetUIContext()) target = GetUIContext()->GetDefault();
  if (target) PublishUp(BecomeActiveData{target});
  return false;  // others hear of the device, too
}

}  // namespace InputRouting
