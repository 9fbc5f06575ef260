#include "input/routing/PointerInput.h"

#include "data/Input.h"
#include "engine/device/Devices.h"
#include "engine/draw/Camera.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {

using namespace Data::Messages;
using Engine::Key;
using Engine::Selectable;
using Managers::WorldManager;
namespace Devices = Engine::Devices;

namespace {

constexpr size_t MOST_COLLIDERS = 32;

template <class T>
bool contains(const std::vector<Ref<T>>& list, const Ref<T>& thing) {
  return std::ranges::find(list, thing) != list.end();
}

template <class T, class U>
T* as(const Ref<U>& thing) {
  return thing ? dynamic_cast<T*>(thing.Get()) : nullptr;
}

bool isExclusive(const Ref<IHoverHandler>& handler) {
  const auto* entered = as<IEnterExitHandler>(handler);
  return entered && entered->IsExclusive();
}

}  // namespace

void PointerInput::Start() {
  state = {};
  Keep(Devices::PressesCancelled.Subscribe([this] { CancelPress(); }));
  _worldSub = WorldManager::SubscribeWorld(Global::Worlds::INPUT, [this](Norvec::World* input) { WatchInput(input); });
}

void PointerInput::OnDestroy() {
  _worldSub.Dispose();
  WatchInput(nullptr);
  state = {};
}

void PointerInput::WatchInput(Norvec::World* input) {
  _input = input;
  _deviceSub.Dispose();
  _cursors.reset();
  if (!input) return;
  _cursors = input->GetEntities().With<Data::Components::Input::Cursor>().AsSet();
  _deviceSub = input->Subscribe<InputSourceChangedMessage>(
      [this](const auto& message) { _deviceHasPointer = message.hasPointer; });
  _deviceHasPointer = input->Get<Data::Components::InputSourceComponent>().hasPointer;
}

void PointerInput::CancelPress() {
  state.captured = nullptr;
  _pressedLeft = _pressedRight = false;
  _uiCaptured = nullptr;
  InterruptDrag();
}

// What was marked under the pointer stays so no longer.
void PointerInput::OnApplicationFocus(bool hasFocus) {
  if (hasFocus) return;
  _hovered.clear();
  TellExits();
  _oldHovered.clear();
  _exclusive.clear();
}

void PointerInput::Update() {
  if (!Engine::Interface::Get()) return;
  UpdateCursor(_deviceHasPointer ? Point() : CursorType::Default);
}

void PointerInput::ReadState() {
  const auto either = [](Key left, Key right) { return Devices::isDown(left) || Devices::isDown(right); };
  state.ctrl = either(Key::LeftCtrl, Key::RightCtrl);
  state.alt = either(Key::LeftAlt, Key::RightAlt);
  state.shift = either(Key::LeftShift, Key::RightShift);
  const Engine::Camera* camera = Engine::Camera::GetMain();
  if (!camera) return;
  const glm::vec3 mouse(Devices::mousePosition(), 0);
  state.worldMousePos = camera->ScreenToWorld(mouse);
  state.viewportMousePos = camera->ScreenToViewport(mouse);
}

CursorType PointerInput::Point() {
  ReadState();
  glm::vec2 place = Devices::mousePosition();
  const bool isFinger = Devices::lastUsed() == Engine::ControllerKind::Touch;
  if (isFinger && Devices::wentDown(Key::MouseLeft)) place += Engine::Interface::slipOf(place);
  const Engine::SceneObject* under = Engine::Interface::findObject(place);
  Selectable* control = under && !state.captured ? under->GetComponentInParent<Selectable>() : nullptr;
  if (control && !control->IsInteractable()) control = nullptr;

  const Buttons buttons = ReadButtons(control);
  CursorType cursor = CursorType::Default;
  if (control || _uiCaptured) {
    const auto* provider = dynamic_cast<const ICursorProvider*>(control);
    cursor = provider && provider->GetCursor() != CursorType::None ? provider->GetCursor() : CursorType::Pointer;
  }
  if (state.dragInfo && state.dragInfo->HasStarted(state)) state.dragInfo->Drag(state);
  if (!_uiCaptured || state.captured) OfferToConsumers(under, buttons, control);
  EndPress(buttons);

  TellExits();
  TellEnters();
  TellOver();
  if (const auto* provider = as<ICursorProvider>(state.captured)) {
    if (provider->GetCursor() != CursorType::None) cursor = provider->GetCursor();
  } else if (!state.captured) {
    for (const auto& handler : _hovered) {
      const auto* wish = as<ICursorProvider>(handler);
      if (!wish || wish->GetCursor() == CursorType::None) continue;
      cursor = wish->GetCursor();
      break;
    }
  }
  std::swap(_hovered, _oldHovered);
  _hovered.clear();
  return cursor;
}

// A press belongs to the control under it, if there is one, and so does its release.
PointerInput::Buttons PointerInput::ReadButtons(Selectable* control) {
  Buttons buttons;
  if (Devices::wentDown(Key::MouseLeft) && !_pressedRight) {
    _pressedLeft = true;
    _uiCaptured = control;
    buttons.leftDown = !control;
  }
  if (_pressedLeft && Devices::wentUp(Key::MouseLeft)) {
    _pressedLeft = false;
    buttons.leftUp = !_uiCaptured;
    _uiCaptured = nullptr;
  }
  if (!_pressedLeft && !control && Devices::wentDown(Key::MouseRight)) buttons.rightDown = _pressedRight = true;
  if (_pressedRight && Devices::wentUp(Key::MouseRight)) {
    _pressedRight = false;
    buttons.rightUp = true;
  }
  return buttons;
}

// --- Presses

// Those on what is seen under the pointer and on what that belongs to, then those that have a collider there.
void PointerInput::FindConsumers(const Engine::SceneObject* under) {
  _consumers.clear();
  const auto add = [this](const Engine::SceneObject& object) {
    for (Engine::Component* component : object.GetComponents())
      if (auto* consumer = dynamic_cast<IInputConsumer*>(component); consumer && component->IsActiveAndEnabled())
        if (!contains(_consumers, Ref(consumer))) _consumers.emplace_back(consumer);
  };
  for (; under; under = under->GetParent()) add(*under);
  std::array<Engine::Collider2D*, MOST_COLLIDERS> found;
  const int count = Engine::Interface::findColliders(Devices::mousePosition(), ~0u, found);
  for (const Engine::Collider2D* collider : std::span(found).first(static_cast<size_t>(count)))
    add(collider->GetObject());
}

void PointerInput::OfferToConsumers(const Engine::SceneObject* under, const Buttons& buttons, bool isOverControl) {
  FindConsumers(under);
  for (const Ref<IInputConsumer>& consumer : _consumers) {
    if (!consumer || (isOverControl && !consumer->OverridesUI())) continue;
    if (auto* hovered = as<IHoverHandler>(consumer)) _hovered.emplace_back(hovered);
    if (Offer(*consumer, buttons)) return;
  }
}

bool PointerInput::Offer(IInputConsumer& consumer, const Buttons& buttons) {
  const Ref<IInputConsumer> asked = &consumer;
  if (buttons.leftUp && Drop(consumer)) return true;
  return OfferLeft(consumer, buttons) || (asked && OfferRight(consumer, buttons));
}

bool PointerInput::Drop(IInputConsumer& consumer) {
  auto* target = dynamic_cast<IDropHandler*>(&consumer);
  const std::shared_ptr<IDragInfo> drag = state.dragInfo;
  if (!target || !drag || !drag->HasStarted(state) || !drag->Drop(*target, state)) return false;
  state.captured = nullptr;
  state.dragInfo = nullptr;
  return true;
}

bool PointerInput::OfferLeft(IInputConsumer& consumer, const Buttons& buttons) {
  const Ref<IInputConsumer> asked = &consumer;
  if (auto* handler = dynamic_cast<ILeftDownHandler*>(&consumer); handler && buttons.leftDown) {
    if (!handler->OnLeftDown(state)) return false;
    state.captured = asked;
    if (auto* dragged = as<IDragHandler>(asked)) {
      state.dragInfo = dragged->GetInfo();
      if (state.dragInfo) state.dragInfo->Init(state);
    }
    return true;
  }
  if (!buttons.leftUp || state.captured != asked) return false;
  auto* clicked = dynamic_cast<ILeftClickHandler*>(&consumer);
  if (!clicked || !clicked->OnLeftClick(state)) return false;
  state.captured = nullptr;
  return true;
}

bool PointerInput::OfferRight(IInputConsumer& consumer, const Buttons& buttons) {
  const Ref<IInputConsumer> asked = &consumer;
  if (auto* handler = dynamic_cast<IRightDownHandler*>(&consumer); handler && buttons.rightDown) {
    if (!handler->OnRightDown(state)) return false;
    state.captured = asked;
    return true;
  }
  if (!buttons.rightUp || state.captured != asked) return false;
  auto* clicked = dynamic_cast<IRightClickHandler*>(&consumer);
  if (!clicked || !clicked->OnRightClick(state)) return false;
  state.captured = nullptr;
  return true;
}

void PointerInput::EndPress(const Buttons& buttons) {
  if ((buttons.leftUp && as<ILeftDownHandler>(state.captured)) ||
      (buttons.rightUp && as<IRightDownHandler>(state.captured)))
    state.captured = nullptr;
  if (buttons.leftUp) InterruptDrag();
}

void PointerInput::InterruptDrag() {
  const std::shared_ptr<IDragInfo> drag = std::exchange(state.dragInfo, nullptr);
  if (drag && drag->HasStarted(state)) drag->Interrupt();
}

// --- Hovering

bool PointerInput::IsOnTop(const IHoverHandler& handler) const {
  return !_exclusive.empty() && _exclusive.back() == &handler;
}

void PointerInput::TellExits() {
  std::erase(_exclusive, nullptr);
  for (const Ref<IHoverHandler>& left : _oldHovered) {
    if (!left || contains(_hovered, left)) continue;
    const bool isWaiting = isExclusive(left) && contains(_exclusive, left) && !IsOnTop(*left);
    const bool wasOnTop = IsOnTop(*left);
    std::erase(_exclusive, left);
    if (isWaiting) continue;
    if (auto* handler = as<IExitHandler>(left)) handler->OnExit(state);
    if (!wasOnTop || _exclusive.empty()) continue;
    if (auto* next = as<IEnterHandler>(_exclusive.back())) next->OnEnter(state);
  }
}

// Those in front stand above those behind them, so the first exclusive one ends up on top.
void PointerInput::TellEnters() {
  size_t inFront = 0;  // exclusive ones that were gone through already
  for (const Ref<IHoverHandler>& entered : _hovered) {
    if (contains(_oldHovered, entered)) {
      if (isExclusive(entered) && contains(_exclusive, entered)) ++inFront;
      continue;
    }
    auto* handler = as<IEnterHandler>(entered);
    if (!handler) continue;
    const bool isAlone = !isExclusive(entered);
    if (!isAlone && inFront == 0 && !_exclusive.empty())
      if (auto* covered = as<IExitHandler>(_exclusive.back())) covered->OnExit(state);
    if (isAlone || inFront == 0) handler->OnEnter(state);
    if (isAlone) continue;
    inFront = std::min(inFront, _exclusive.size());
    _exclusive.insert(_exclusive.end() - static_cast<ptrdiff_t>(inFront), entered);
    ++inFront;
  }
}

void PointerInput::TellOver() {
  for (const Ref<IHoverHandler>& hovered : _hovered) {
    auto* handler = as<IOverHandler>(hovered);
    if (!handler || (isExclusive(hovered) && !IsOnTop(*hovered))) continue;
    if (handler->OnOver(state)) return;
  }
}

void PointerInput::UpdateCursor(CursorType type) {
  if (!_cursors || _cursors->Count() == 0) return;
  const auto& cursor = _cursors->GetEntities()[0].Get<Data::Components::Input::Cursor>().cursor;
  if (!cursor) return;
  cursor->SetCursorType(type);
  state.cursorPos = cursor->GetPosition();
}

}  // namespace ScenoComponents
