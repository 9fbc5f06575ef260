#pragma once
// Parts of a screen that look different from device to device. Dictionaries name one device a key or several:
//
//   "PositionChangeOnDevice": { "_deltaPositions": { "Touch": [0, 40, 0], "AnyGamepad": [0, -20, 0] } }

#include "engine/canvas/Image.h"
#include "engine/canvas/Selectable.h"
#include "input/devices/DeviceComponents.h"
#include "ui/kit/LocalizedText.h"

namespace UI {

using Engine::OptionalRef;
using Engine::Ref;
using Global::Input::Device;
using InputRouting::ActionOnDeviceChange;
using InputRouting::InteractionCommands;

ENUM(PositionType, Anchored, Local)

// The base of those that move what can be pressed. Nothing that is in sight moves away under a finger: they wait until
// it is lifted.
class PlaceChangeOnDevice : public ActionOnDeviceChange {
 public:
  void OnEnable() override;
  void Update() override;

 protected:
  virtual void Place(Device device) = 0;

 private:
  void OnDeviceChange(Device device) override;

  bool _isAppearing = false, _isWaiting = false;
  EDITOR(PlaceChangeOnDevice, ActionOnDeviceChange)
};

// Devices without an entry leave the place as it is.
class PositionChangeOnDevice final : public PlaceChangeOnDevice {
 public:
  void Awake() override;

 protected:
  void Place(Device device) override;

 private:
  PositionType _positionType = PositionType::Anchored;
  std::map<Device, glm::vec3> _deltaPositions;  // from where it stood at first
  glm::vec3 _defaultPosition{0};
  EDITOR(PositionChangeOnDevice, PlaceChangeOnDevice, _positionType, _deltaPositions)
};

// How high its object is in the layout around it, or at least is with a `minHeight`, and how far apart those are that
// its own layout arranges. Thumbs need 39 interface pixels from one thing to the next, which are 7 mm on a phone.
class LayoutChangeOnDevice final : public PlaceChangeOnDevice {
 public:
  void Awake() override;

 protected:
  void Place(Device device) override;

 private:
  std::map<Device, float> _heights, _spacings;  // other devices: as content has it
  float _height = 0, _spacing = 0;
  EDITOR(LayoutChangeOnDevice, PlaceChangeOnDevice, _heights, _spacings)
};

// Only for exactly these devices there is a sprite.
class SpriteChangeOnDevice final : public ActionOnDeviceChange {
 private:
  void OnDeviceChange(Device device) override;

  std::map<Device, const Engine::Sprite*> _sprites;
  EDITOR(SpriteChangeOnDevice, ActionOnDeviceChange, _sprites)
};

class SpriteStateChangeOnDevice final : public ActionOnDeviceChange {
 private:
  struct FullSpriteState {
    const Engine::Sprite* normalSprite = nullptr;
    Engine::ControlSprites spriteState;
  };
  void OnDeviceChange(Device device) override;

  std::map<Device, FullSpriteState> _spriteStates;
  EDITOR(SpriteStateChangeOnDevice, ActionOnDeviceChange, _spriteStates)
};

// The text that a `LocalizedText` beside it shows.
class LocalizationKeyChangeOnDevice final : public ActionOnDeviceChange {
 private:
  void OnDeviceChange(Device device) override;

  std::map<Device, std::string> _keys;
  std::string _withoutMouse;  // for a keyboard whose mouse rests; none: as with it
  EDITOR(LocalizationKeyChangeOnDevice, ActionOnDeviceChange, _keys, _withoutMouse)
};

// Shows the key of the pad in hand that does something, on the image of its object; nothing without a pad. On a control
// it goes down and fades with it, and goes while that key would press another one or nothing.
class ControllerKeyChangeOnDevice final : public ActionOnDeviceChange {
 public:
  void Awake() override;
  void Update() override;

 private:
  void OnDeviceChange(Device device) override;
  const Engine::Sprite* FindSprite(std::string_view look) const;
  void Show(std::string_view look);

  InteractionCommands _key = InteractionCommands::Interact;
  OptionalRef<Engine::Selectable> _selectable;  // else the nearest one above
  bool _isKnown = false;                        // the pad has a picture of it
  EDITOR(ControllerKeyChangeOnDevice, ActionOnDeviceChange, _key, _selectable)
};

}  // namespace UI
