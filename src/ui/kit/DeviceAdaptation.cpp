#include "ui/kit/DeviceAdaptation.h"

#include "assets/ContainerManager.h"
#include "data/Input.h"
#include "ui/kit/AControl.h"
#include "worlds/WorldManager.h"

namespace UI {

using DataAccess::AssetContainers::ContainerManager;
using Engine::Image;
using Engine::Rect;

namespace {

// The device's own entry, or the first one that covers it among others.
template <class T>
const T* findFor(const std::map<Device, T>& entries, Device device) {
  const auto own = entries.find(device);
  if (own != entries.end()) return &own->second;
  for (const auto& [devices, value] : entries)
    if (has(devices, device)) return &value;
  return nullptr;
}

}  // namespace

void PositionChangeOnDevice::Awake() {
  const bool isAnchored = _positionType == PositionType::Anchored;
  _defaultPosition =
      isAnchored ? glm::vec3(Rect::Ensure(GetObject()).GetAnchoredPosition(), 0) : GetTransform().GetLocalPosition();
}

void PositionChangeOnDevice::OnDeviceChange(Device device) {
  const glm::vec3* delta = findFor(_deltaPositions, device);
  if (!delta) return;
  const glm::vec3 position = _defaultPosition + *delta;
  if (_positionType == PositionType::Local) return GetTransform().SetLocalPosition(position);
  Rect::Ensure(GetObject()).SetAnchoredPosition(position);
}

void SpriteChangeOnDevice::OnDeviceChange(Device device) {
  auto* image = GetComponent<Image>();
  const auto sprite = _sprites.find(device);
  const bool isKnown = sprite != _sprites.end() && sprite->second;
  if (isKnown) image->SetSprite(sprite->second);
  image->SetEnabled(isKnown);
}

void SpriteStateChangeOnDevice::OnDeviceChange(Device device) {
  const FullSpriteState* state = findFor(_spriteStates, device);
  auto* control = GetComponent<Engine::Selectable>();
  if (!state || !control) return;
  if (auto* image = dynamic_cast<Image*>(control->target.Get())) image->SetSprite(state->normalSprite);
  control->SetSprites(state->spriteState);
  if (state->normalSprite) Rect::Ensure(GetObject()).SetSize(state->normalSprite->size);
}

void LocalizationKeyChangeOnDevice::OnDeviceChange(Device device) {
  const std::string* key = findFor(_keys, device);
  const auto& source = Managers::WorldManager::Get<Data::Components::InputSourceComponent>(Global::Worlds::INPUT);
  if (device == Device::KeyboardMouse && !source.hasPointer && !_withoutMouse.empty()) key = &_withoutMouse;
  if (key) GetComponent<LocalizedText>()->Set(*key);
}

// --- Keys of pads

namespace {

// By ControllerKeys.
constexpr std::string_view ICONS[] = {
    "action-bottom-row-1", "action-bottom-row-2", "action-top-row-2", "action-top-row-1", "d-pad-up", "d-pad-down",
    "d-pad-left",          "d-pad-right",         "left-shoulder-1",  "right-shoulder-1", "center-2", "center-1"};

constexpr std::pair<Device, std::string_view> FOLDERS[] = {
    {Device::XBOX, "XBOX"}, {Device::Switch, "Switch"},       {Device::PS, "PS"},
    {Device::PS5, "PS"},    {Device::SteamDeck, "SteamDeck"}, {Device::GenericGamepad, "SteamDeck"}};

constexpr std::string_view UP = "unactive", DOWN = "hold";

}  // namespace

void ControllerKeyChangeOnDevice::Awake() {
  if (!_selectable) _selectable = GetObject().GetComponentInParent<Engine::Selectable>();
  auto* control = dynamic_cast<ICSelectable*>(_selectable.Get());
  if (!control) return;
  for (Engine::Event<>* event : {&control->onActive, &control->onHover}) Keep(event->Subscribe([this] { Show(UP); }));
  for (Engine::Event<>* event : {&control->onPressed, &control->onDisabled})
    Keep(event->Subscribe([this] { Show(DOWN); }));
}

void ControllerKeyChangeOnDevice::Update() {
  if (!_isKnown || _key != ControllerKeys::Interact) return;
  const auto* control = dynamic_cast<const AControl*>(_selectable.Get());
  GetComponent<Image>()->SetEnabled(!control || control->HasInteract());
}

const Engine::Sprite* ControllerKeyChangeOnDevice::FindSprite(std::string_view look) const {
  const auto folder = std::ranges::find(FOLDERS, _currentDevice, &std::pair<Device, std::string_view>::first);
  if (folder == std::end(FOLDERS)) return nullptr;
  const bool isOwn = _currentDevice == Device::PS && _key == ControllerKeys::Option1;
  return ContainerManager::ControllerIcons().TryGetValue(
      fmt::format("{}/{}-{}{}", folder->second, look, ICONS[static_cast<size_t>(_key)], isOwn ? "-ps4" : ""));
}

void ControllerKeyChangeOnDevice::Show(std::string_view look) {
  if (const Engine::Sprite* sprite = FindSprite(look)) GetComponent<Image>()->SetSprite(sprite);
}

void ControllerKeyChangeOnDevice::OnDeviceChange(Device) {
  _isKnown = FindSprite(UP);
  GetComponent<Image>()->SetEnabled(_isKnown);
  Show(!_selectable || _selectable->IsInteractable() ? UP : DOWN);
}

}  // namespace UI
