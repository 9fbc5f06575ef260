#include "input/routing/PointerInput.h"

#include "data/Input.h"
#include "engine/device/Devices.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {

using namespace Data::Messages;
using Engine::Key;
using Engine::Touch;
using Engine::TouchPhase;
using Managers::WorldManager;
namespace Devices = Engine::Devices;

void PointerInput::Start() {
  Keep(Devices::PressesCancelled.Subscribe([this] { CancelPresses(); }));
  _worldSub = WorldManager::SubscribeWorld(Global::Worlds::INPUT, [this](Norvec::World* input) { WatchInput(input); });
}

void PointerInput::OnDestroy() {
  _worldSub.Dispose();
  WatchInput(nullptr);
}

void PointerInput::WatchInput(Norvec::World* input) {
  _deviceSub.Dispose();
  _cursors.reset();
  if (!input) return;
  _cursors = input->GetEntities().With<Data::Components::Input::Cursor>().AsSet();
  _deviceSub = input->Subscribe<InputSourceChangedMessage>(
      [this](const auto& message) { _deviceHasPointer = message.hasPointer; });
  _deviceHasPointer = input->Get<Data::Components::InputSourceComponent>().hasPointer;
}

void PointerInput::Update() {
  if (!Engine::Interface::Get()) return;
  CursorType cursor = CursorType::Default;
  if (_deviceHasPointer) {
    const std::vector<Touch> touches(Devices::touches().begin(), Devices::touches().end());  // handlers may add some
    const bool isTouched = !touches.empty() || Devices::lastUsed() == Engine::ControllerKind::Touch;
    if (!isTouched) cursor = PointWithMouse();
    if (isTouched) PointWithFingers(touches);
  }
  UpdateCursor(cursor);
}

CursorType PointerInput::PointWithMouse() {
  LeaveLingering();
  if (Devices::isMouseResting()) {
    _mouse.Leave();
    return CursorType::Default;
  }
  const Hand::Buttons buttons{Devices::wentDown(Key::MouseLeft), Devices::wentUp(Key::MouseLeft),
                              Devices::wentDown(Key::MouseRight), Devices::wentUp(Key::MouseRight)};
  return _mouse.Point(Devices::mousePosition(), buttons, true);
}

void PointerInput::PointWithFingers(std::span<const Touch> touches) {
  _mouse.Leave();
  for (const Touch& touch : touches) {
    if (touch.isResting) continue;
    const bool isNew = !Find(touch.id), isOver = touch.phase == TouchPhase::Ended;
    if (isNew) {
      LeaveLingering();
      _fingers.push_back(std::make_unique<Hand>(touch.id));
    }
    Hand& finger = *Find(touch.id);
    finger.Point(touch.position, {.leftDown = isNew, .leftUp = isOver}, MayDrag(finger));
    if (isOver) Lift(finger);
  }
  for (size_t i = _fingers.size(); i-- > 0;) {
    const auto touch = std::ranges::find(touches, _fingers[i]->state.pointer, &Touch::id);
    if (touch != touches.end() && !touch->isResting) continue;
    const auto gone = std::move(_fingers[i]);
    _fingers.erase(_fingers.begin() + static_cast<ptrdiff_t>(i));
    gone->Leave();
  }
  if (_lingering) _lingering->Linger();
}

Hand* PointerInput::Find(int64_t finger) const {
  for (const auto& hand : _fingers)
    if (hand->state.pointer == finger) return hand.get();
  return nullptr;
}

void PointerInput::Lift(Hand& finger) {
  const auto lifted = std::ranges::find(_fingers, &finger, [](const std::unique_ptr<Hand>& one) { return one.get(); });
  LeaveLingering();
  _lingering = std::move(*lifted);
  _fingers.erase(lifted);
  if (_lingering->HasActed()) LeaveLingering();
}

void PointerInput::LeaveLingering() {
  if (const auto finger = std::move(_lingering)) finger->Leave();
}

void PointerInput::CancelPresses() {
  _mouse.CancelPress();
  for (const auto& finger : _fingers) finger->CancelPress();
  LeaveLingering();
}

bool PointerInput::MayDrag(const Hand& hand) const {
  return std::ranges::none_of(_fingers,
                              [&](const auto& other) { return other.get() != &hand && other->state.dragInfo; });
}

void PointerInput::UpdateCursor(CursorType type) {
  if (!_cursors || _cursors->Count() == 0) return;
  const auto& cursor = _cursors->GetEntities()[0].Get<Data::Components::Input::Cursor>().cursor;
  if (!cursor) return;
  cursor->SetCursorType(type);
  _mouse.state.cursorPos = cursor->GetPosition();
}

}  // namespace ScenoComponents
