#include "input/devices/TouchStick.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Interface.h"
#include "engine/scene/Scene.h"
#include "input/routing/Pointer.h"

namespace InputRouting {

namespace Devices = Engine::Devices;
using Engine::Key;
using Engine::TouchPhase;

constexpr float TREMBLE = 0.15f;  // of the whole way: no thumb lies quite still

void TouchStick::Start() { Release(); }

// Whoever still holds it when it comes back goes on.
void TouchStick::OnDisable() { Rest(); }

bool TouchStick::Holds(const Engine::Touch& touch) const { return touch.id == _finger && touch.start == _landed; }

// A finger that steers nothing yet, also one that has been down for long: it may have pressed something that has gone.
// Fingers on buttons mean those.
bool TouchStick::IsMine(const Engine::Touch& touch) const {
  if (touch.phase == TouchPhase::Ended || !GetComponent<Engine::Rect>().Contains(touch.position)) return false;
  const auto sticks = Engine::Scenes::findComponents<TouchStick>();
  if (std::ranges::any_of(sticks, [&](const TouchStick* stick) { return stick->Holds(touch); })) return false;
  const Engine::SceneObject* under = Engine::Interface::findObject(touch.position);
  const auto* ground = under ? under->GetComponentInParent<ISteeringGround>() : nullptr;
  return !under || (ground && ground->LetsSteer());
}

void TouchStick::Update() {
  const auto touches = Devices::touches();
  auto held = std::ranges::find_if(touches, [this](const Engine::Touch& touch) {
    const bool isOld = touch.phase == TouchPhase::Moved || touch.phase == TouchPhase::Stationary;
    return isOld && Holds(touch);
  });
  if (held == touches.end()) {
    if (_finger) Release();
    const auto isMine = [this](const Engine::Touch& touch) { return IsMine(touch); };
    held = std::ranges::find_if(
        touches, [&](const Engine::Touch& touch) { return touch.phase == TouchPhase::Began && isMine(touch); });
    if (held == touches.end()) held = std::ranges::find_if(touches, isMine);
    if (held == touches.end()) return;
    _finger = held->id;
    _landed = held->start;
    _rest = held->phase == TouchPhase::Began ? held->start : held->position;
  }
  Follow(*held);
}

void TouchStick::Follow(const Engine::Touch& touch) {
  const float scale = Engine::Canvas::RootOf(GetObject())->GetScaleFactor();
  glm::vec2 way = (touch.position - _rest) / (scale * _radius);
  const float length = glm::length(way);
  if (length > 1) {  // the ring comes along, so that whoever turns round does so at once
    way /= length;
    _rest = touch.position - way * scale * _radius;
  }
  if (length < TREMBLE) way = {0, 0};
  Devices::set(_isLook ? Key::ScreenLookX : Key::ScreenMoveX, way.x);
  Devices::set(_isLook ? Key::ScreenLookY : Key::ScreenMoveY, way.y);
  _ring->GetObject().SetActive(true);
  _ring->GetTransform().SetPosition({_rest, 0});
  _knob->GetTransform().SetPosition({_rest + way * _radius * scale, 0});
}

void TouchStick::Release() {
  _finger.reset();
  Rest();
}

void TouchStick::Rest() {
  if (_ring) _ring->GetObject().SetActive(false);
  for (const Key key : {_isLook ? Key::ScreenLookX : Key::ScreenMoveX, _isLook ? Key::ScreenLookY : Key::ScreenMoveY})
    Devices::set(key, 0);
}

}  // namespace InputRouting
