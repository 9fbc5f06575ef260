#pragma once
// The sticks that fingers steer a run with. While the creature aims by itself, the whole screen is for moving; while
// the run stands still, they are away, unless it waits for the player to walk.

#include "data/Messages.h"
#include "input/devices/TouchStick.h"

namespace UI {

// The run is about to stand still until the player walks.
struct AwaitWalkMessage {};

class OnscreenControls final : public Engine::Component {
 public:
  void Start() override;

 private:
  void WatchGame(Norvec::World* game);
  void SetActive(bool isActive);
  void ShowLook(bool isShown);

  Engine::Ref<ScenoComponents::TouchStick> _moveTouchJoystick, _lookTouchJoystick;

  glm::vec2 _moveDefaultAnchorMax{0}, _moveDefaultOffsetMax{0};
  bool _isActive = true, _hasLook = true;
  bool _isAwaited = false;  // in the next pause
  Norvec::Subscription _gameSub, _autoAimSub;

  EDITOR(OnscreenControls, Component, _moveTouchJoystick, _lookTouchJoystick)
};

}  // namespace UI
