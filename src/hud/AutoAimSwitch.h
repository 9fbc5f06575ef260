#pragma once
// Lets the player's creature aim by itself, or no longer. There is one for each kind of device. It rests in a pale look
// so that nobody switches it by accident: a first click, or the pointer over it, wakes it for a few seconds, and the
// next one switches. A press of its key does both.
//
// Where it stands is kept by the run, in `AutoAim`: so all switches agree, and a saved run brings it back.

#include "data/Persistence.h"
#include "ecs/World.h"
#include "engine/canvas/Text.h"
#include "input/routing/Pointer.h"
#include "ui/ImageClips.h"

namespace Hud {

using Engine::Ref;
using Global::Input::Device;
using InputRouting::InputState;

class AutoAimSwitch final : public Engine::Component,
                            public InputRouting::ILeftClickHandler,
                            public InputRouting::ICursorProvider,
                            public InputRouting::IOverHandler {
 public:
  void Start() override;
  void Update() override;

  bool OverridesUI() const override { return true; }
  Global::UI::CursorType GetCursor() const override { return Global::UI::CursorType::Pointer; }
  bool OnLeftDown(InputState&) override { return CanBeUsed(); }
  bool OnLeftClick(InputState&) override;
  bool OnOver(InputState&) override;

 private:
  using State = Data::AutoAimSwitchState;

  void WatchInput(Norvec::World& input);
  void Refresh();
  void ApplyChoice();
  Data::Components::AutoAim* FindState() const;  // none between runs
  bool CanBeUsed() const { return _isDeviceServed && !_isPaused && (_isAllowed || _worksHidden) && FindState(); }
  void Press(bool isHeld);
  void Release();
  void Pass(float seconds);
  void Enter(State state, float time = 0);
  void Set(bool isAutomatic);
  void Switch(bool isAutomatic);  // which the player sees and hears
  void Show();
  const Data::SimpleAnimation& ClipOf(State state) const;

  Ref<Engine::SceneObject> _view;  // seen while the switch is there
  Ref<Engine::Image> _image;
  Ref<Engine::Text> _key;  // its name on a keyboard
  Device _device = Device::None;
  bool _worksHidden = false;  // for devices with a key for it: also while the settings hide it
  std::string _sheet;
  float _transitionSpeed = 1, _defaultStateSpeed = 1;  // of the clips that switch, and of those that wake or rest
  float _restingAlpha = 0.6f;

  Norvec::Subscription _switched;
  bool _isDeviceServed = false, _isPaused = false, _isAllowed = true;
  bool _isAwaited = false;     // in the next pause
  bool _isHeld = false;        // the key
  bool _switchesNext = false;  // once it has woken

  EDITOR(AutoAimSwitch, Component, _view, _image, _key, _device, _worksHidden, _sheet, _transitionSpeed,
         _defaultStateSpeed, _restingAlpha)
};

}  // namespace Hud
