#include "input/routing/EcsInputRouter.h"

#include "engine/device/Devices.h"
#include "input/devices/Actions.h"
#include "worlds/WorldManager.h"

namespace InputRouting {

using namespace Data::Messages;

template <class M, class Do>
void EcsInputRouter::Listen(Do&& act) {
  Keep(_inputWorld->Subscribe<M>(std::forward<Do>(act)));
}

template <class M, class Do>
void EcsInputRouter::ListenForScreen(Do&& act) {
  Listen<M>([this, act](const M& message) {
    if constexpr (requires { message.identity; }) {
      if (message.identity == _screenType) act(message);
    } else {
      if (message.screen == _screenType) act(message);
    }
  });
}

void EcsInputRouter::Awake() {
  AContextableComponent::Awake();
  if (const auto* screen = GetObject().GetComponentInParent<IUIScreen>()) _screenType = screen->Identity();
  _inputWorld = Managers::WorldManager::GetWorld(Global::Worlds::INPUT);
  if (!_inputWorld || IsReplaced()) return;

  Listen<ActionPressedMessage>([this](const auto& message) {
    _mayHoldPresses |= _isActivated;
    if (IsHearing()) On(message);
  });
  Listen<ActionReleasedMessage>([this](const auto& message) {
    if (IsHearing()) On(message);
  });
  Keep(Engine::Devices::PressesCancelled.Subscribe([this] { OnPressesCancelled(); }));
  Listen<InputSourceChangedMessage>([this](const auto& message) {
    PublishUp(SourceChangedData{message.device, message.hasPointer});
  });
  Listen<InteractableBitsChangedMessage>([this](const auto& message) {
    PublishDown(InteractableBitsData{message.bits, message.enabled});
  });

  ListenForScreen<LockUIContextMessage>([this](auto&) { _isLocked = true; });
  ListenForScreen<UnlockUIContextMessage>([this](auto&) { _isLocked = false; });
  ListenForScreen<LockUIContextNavigationMessage>([this](auto&) { _isNavigationLocked = true; });
  ListenForScreen<UnlockUIContextNavigationMessage>([this](auto&) { _isNavigationLocked = false; });
  ListenForScreen<LockUIContextInputMessage>([this](const auto& message) {
    _lockedInputs.insert(message.ids.begin(), message.ids.end());
    _ground = message.ground;
  });
  ListenForScreen<UnlockUIContextInputMessage>([this](const auto& message) {
    for (const int32_t id : message.ids) _lockedInputs.erase(id);
    _ground = nullptr;
  });

  ListenForScreen<AfterScreenActivatedMessage>([this](auto&) {
    if (!std::exchange(_isActivated, true)) OnScreenStateChanged(ScreenActivation::AfterActivation);
  });
  ListenForScreen<BeforeScreenDeactivatedMessage>([this](auto&) {
    if (!std::exchange(_isActivated, false)) return;
    _coveredBy.reset();
    OnScreenStateChanged(ScreenActivation::BeforeDeactivation);
  });
  Listen<ActiveScreenMessage>([this](const auto& message) { FollowActiveScreen(message.screen); });
}

bool EcsInputRouter::IsReplaced() const {
  if (typeid(*this) != typeid(EcsInputRouter)) return false;
  return GetObject().GetComponents<EcsInputRouter>().size() > 1;
}

// Tooltips lie over everything and cover nothing.
void EcsInputRouter::FollowActiveScreen(ScreenType top) {
  if (!_isActivated || (top == ScreenType::Tooltip && _screenType != ScreenType::Tooltip)) return;
  const bool wasCovered = _coveredBy.has_value();
  const bool isCovered = top != _screenType;
  _coveredBy = isCovered ? std::optional(top) : std::nullopt;
  if (isCovered != wasCovered)
    OnScreenStateChanged(isCovered ? ScreenActivation::Blocked : ScreenActivation::Unblocked);
}

bool EcsInputRouter::IsHearing() const {
  if (!_isActivated || _isLocked || !IsActiveAndEnabled()) return false;
  return !_coveredBy || std::ranges::find(_sharesInputWith, *_coveredBy) != _sharesInputWith.end();
}

void EcsInputRouter::Route(int32_t action, InputData::State state) {
  if (state == InputData::Pressed && _lockedInputs.contains(action)) return;
  if (_isNavigationLocked && navigationOf(action)) return;
  const bool isPress = action == Global::InputActionIds::Interact && state == InputData::Pressed;
  if (isPress && GetUIContext() && GetUIContext()->Refuses()) return;
  PublishUp(InputData{action, state});
}

// The routers of the screen around an object.
static std::vector<EcsInputRouter*> routersAround(const SceneObject& object) {
  const auto* router = object.GetComponentInParent<EcsInputRouter>();
  return router ? router->GetObject().GetComponents<EcsInputRouter>() : std::vector<EcsInputRouter*>();
}

bool EcsInputRouter::Answers(const SceneObject& object, int32_t action) {
  return std::ranges::none_of(
      routersAround(object), [action](const EcsInputRouter* router) { return router->_lockedInputs.contains(action); });
}

bool EcsInputRouter::LeadsTo(const SceneObject& object) {
  return std::ranges::all_of(routersAround(object), [&object](const EcsInputRouter* router) {
    return !router->_ground || object.IsInside(*router->_ground);
  });
}

// Also while another screen covers this one: that may be why they were.
void EcsInputRouter::OnPressesCancelled() {
  if (std::exchange(_mayHoldPresses, false)) PublishUp(ResetStateData{});
}

// --- Skipping

void SkippableEcsInputRouter::On(const ActionPressedMessage& message) {
  if (_isSkipped) return EcsInputRouter::On(message);
  _pressedActionId = message.id;
}

void SkippableEcsInputRouter::On(const ActionReleasedMessage& message) {
  if (!_isSkipped) {
    if (message.id != _pressedActionId) return;  // it was held already when the show began
    if (_specificKey && message.id != static_cast<int32_t>(_key)) return;
    EcsInputRouter::On(message);
    _onSkip();
    _isSkipped = true;
    return;
  }
  EcsInputRouter::On(message);
}

void SkippableEcsInputRouter::OnScreenStateChanged(ScreenActivation action) {
  if (action == ScreenActivation::BeforeDeactivation) {
    _isSkipped = false;
    _pressedActionId = -1;
  }
  EcsInputRouter::OnScreenStateChanged(action);
}

void SkippableEcsInputRouter::OnPressesCancelled() {
  _pressedActionId = -1;
  EcsInputRouter::OnPressesCancelled();
}

}  // namespace InputRouting
