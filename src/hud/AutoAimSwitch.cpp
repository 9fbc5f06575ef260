#include "hud/AutoAimSwitch.h"

#include "assets/ContainerManager.h"
#include "data/Messages.h"
#include "engine/device/Devices.h"
#include "engine/loop/Clock.h"
#include "engine/scene/Needs.h"
#include "input/devices/Actions.h"
#include "ui/Hop.h"
#include "ui/OnscreenControls.h"
#include "ui/Sounds.h"
#include "worlds/WorldManager.h"

namespace Hud {

using namespace Data::Messages;
using Data::Components::AutoAim;
using DataAccess::AssetContainers::ContainerManager;
using Managers::WorldManager;
namespace Worlds = Global::Worlds;

namespace {

using State = Data::AutoAimSwitchState;

enum class Kind { Resting, Waking, Awake, Switching, FallingAsleep };

// What a state looks like, and where it leads: by a press; by the end of its clip or time; by that end while the press
// is held, or by a release that comes before.
struct Step {
  Kind kind;
  const char* clip;
  State onPress, onEnd, other;
};

const Step& stepOf(State state) {
  using enum Data::AutoAimSwitchState;
  static constexpr Step STEPS[] = {
      {Kind::Resting, "auto-default-active", DefaultToAuto, DefaultAuto, DefaultAuto},                // DefaultAuto
      {Kind::Waking, "auto-default-active", DefaultToAuto, Auto, AutoToManual},                       // DefaultToAuto
      {Kind::FallingAsleep, "auto-active-default", DefaultToAuto, DefaultAuto, DefaultAuto},          // AutoToDefault
      {Kind::Awake, "auto-active-default", AutoToManual, AutoToDefault, Auto},                        // Auto
      {Kind::Switching, "auto-manual", AutoToManual, Manual, Auto},                                   // AutoToManual
      {Kind::Switching, "manual-auto", ManualToAuto, Auto, Manual},                                   // ManualToAuto
      {Kind::Awake, "manual-active-default", ManualToAuto, ManualToDefault, Manual},                  // Manual
      {Kind::FallingAsleep, "manual-active-default", DefaultToManual, DefaultManual, DefaultManual},  // ManualToDefault
      {Kind::Waking, "manual-default-active", DefaultToManual, Manual, ManualToAuto},                 // DefaultToManual
      {Kind::Resting, "manual-default-active", DefaultToManual, DefaultManual, DefaultManual},        // DefaultManual
  };
  return STEPS[static_cast<size_t>(state)];
}

constexpr float SECONDS_AWAKE = 3;

bool isAutomatic(State state) { return state <= State::AutoToManual; }

}  // namespace

static const Engine::Needs::Of<AutoAimSwitch> needsOfAutoAimSwitch([](const Engine::Needs& needs) {
  needs.Fields({"_sheet"});
});

// --- When it is there

void AutoAimSwitch::Start() {
  if (_device == Device::KeyboardMouse)
    _key->SetText(std::string(InputRouting::keyOf(Global::InputActionIds::AutoAim)));
  Norvec::World& root = *WorldManager::GetWorld(Worlds::ROOT);
  _isAllowed = root.Get<Data::Components::Settings>().AutoAimSwitch;
  Keep(root.Subscribe<HideAutoAimMessage>([this](const HideAutoAimMessage& message) {
    _isAllowed = !message.hide;
    Refresh();
  }));
  WatchInput(*WorldManager::GetWorld(Worlds::INPUT));
  Keep(WorldManager::SubscribeWorld(Worlds::GAME, [this](Norvec::World* game) {
    _switched.Dispose();
    if (game)
      _switched = game->Subscribe<AutoAimMessage>([this](const AutoAimMessage& message) {  // maybe by somebody else
        if (isAutomatic(FindState()->state) != message.enabled)
          Enter(message.enabled ? State::DefaultAuto : State::DefaultManual);
      });
    Refresh();
  }));
}

void AutoAimSwitch::WatchInput(Norvec::World& input) {
  const auto setDevice = [this](Device device) {
    _isDeviceServed = (device & _device) == device && device != Device::None;
    Refresh();
  };
  const auto setPaused = [this](bool isPaused) {
    _isPaused = isPaused && !std::exchange(_isAwaited, false);
    Refresh();
  };
  Keep(input.Subscribe<::UI::AwaitWalkMessage>([this](auto&) { _isAwaited = true; }));
  Keep(input.Subscribe<InputSourceChangedMessage>([=](const auto& message) { setDevice(message.device); }));
  Keep(input.Subscribe<PauseMessage>([=](auto&) { setPaused(true); }));
  Keep(input.Subscribe<ResumeMessage>([=](auto&) { setPaused(false); }));
  Keep(input.Subscribe<ActionPressedMessage>([this](const ActionPressedMessage& message) {
    if (message.id == Global::InputActionIds::AutoAim && CanBeUsed()) Press(true);
  }));
  Keep(input.Subscribe<ActionReleasedMessage>([this](const ActionReleasedMessage& message) {
    if (message.id == Global::InputActionIds::AutoAim && CanBeUsed()) Release();
  }));
  Keep(Engine::Devices::PressesCancelled.Subscribe([this] {
    if (_isHeld && CanBeUsed()) Release();
  }));
  setPaused(input.Get<Data::Components::GameTime>().isPaused);
  setDevice(input.Get<Data::Components::InputSourceComponent>().device);
}

// Asked for anew each time: while a run ends, others hear of it first, and what they do comes here.
AutoAim* AutoAimSwitch::FindState() const {
  Norvec::World* game = WorldManager::GetWorld(Worlds::GAME);
  return game ? game->TryGet<AutoAim>() : nullptr;
}

void AutoAimSwitch::Refresh() {
  _isHeld = false;
  ApplyChoice();
  _view->SetActive(CanBeUsed() && _isAllowed);
  if (!CanBeUsed()) return;
  if (_isAllowed) return Show();
  const AutoAim& aim = *FindState();
  Enter(aim.enabled ? State::Auto : State::Manual);  // out of sight it is always awake
}

// The state keeps what the player has chosen. While the switch is put away, and no key does the same, nobody could end
// automatic aim: it rests until he takes up another device.
void AutoAimSwitch::ApplyChoice() {
  AutoAim* aim = _isDeviceServed ? FindState() : nullptr;
  if (!aim) return;
  const State chosen = aim->state;
  const bool isOn = isAutomatic(chosen) && (_isAllowed || _worksHidden);
  if (aim->enabled == isOn) return;
  Set(isOn);
  aim->state = chosen;
}

// --- What the player does

bool AutoAimSwitch::OnLeftClick(InputState&) {
  if (CanBeUsed()) Press(false);
  return true;
}

bool AutoAimSwitch::OnOver(InputState&) {
  if (!CanBeUsed()) return false;
  AutoAim& aim = *FindState();
  const Step& step = stepOf(aim.state);
  if (step.kind == Kind::Resting) Enter(step.onPress);
  if (step.kind == Kind::Awake) aim.timeToDefaultState.Set(SECONDS_AWAKE);
  return false;
}

void AutoAimSwitch::Press(bool isHeld) {
  AutoAim& aim = *FindState();
  const State state = aim.state;
  const Step& step = stepOf(state);
  _isHeld = isHeld;
  _switchesNext = true;
  if (step.onPress == state) return;
  // Falling asleep, it wakes from where it is.
  const float left = step.kind == Kind::FallingAsleep ? ClipOf(state).length - aim.animationTime : 0;
  Enter(step.onPress, left);
}

void AutoAimSwitch::Release() {
  _isHeld = _switchesNext = false;
  const Step& step = stepOf(FindState()->state);
  if (step.kind == Kind::Switching) Enter(step.other);
}

// --- What it does then

void AutoAimSwitch::Update() {
  if (CanBeUsed()) Pass(Engine::Clock::unscaledDeltaTime());
}

void AutoAimSwitch::Pass(float seconds) {
  AutoAim& aim = *FindState();
  const Step& step = stepOf(aim.state);
  if (step.kind == Kind::Resting) return;
  if (step.kind == Kind::Awake) {
    if (_isAllowed) aim.timeToDefaultState.Subtract(seconds);  // nobody sees it rest
    if (aim.timeToDefaultState <= 0) Enter(step.onEnd);
    return;
  }
  const float speed = step.kind == Kind::Switching ? _transitionSpeed : _defaultStateSpeed;
  aim.animationTime.Add(seconds * speed);
  const float left = aim.animationTime - ClipOf(aim.state).length;
  if (left < 0) return Show();
  if (step.kind == Kind::Switching) Switch(isAutomatic(step.onEnd));
  Enter(step.kind == Kind::Waking && _switchesNext ? step.other : step.onEnd);
  Pass(left / speed);  // few frames a second make no press too short
}

void AutoAimSwitch::Enter(State state, float time) {
  AutoAim& aim = *FindState();
  aim.state = state;
  _switchesNext = _isHeld;
  aim.animationTime.Set(time);
  aim.timeToDefaultState.Set(stepOf(state).kind == Kind::Awake ? SECONDS_AWAKE : 0);
  Show();
}

void AutoAimSwitch::Set(bool isAutomatic) {
  FindState()->enabled.Set(isAutomatic);
  FindState()->state = isAutomatic ? State::Auto : State::Manual;
  WorldManager::GetWorld(Worlds::GAME)->Publish(AutoAimMessage{isAutomatic});
}

void AutoAimSwitch::Switch(bool isAutomatic) {
  Set(isAutomatic);
  ::UI::hop(_image->GetObject(), 1.4f);
  ::UI::playSound("click_sound");
}

const Data::SimpleAnimation& AutoAimSwitch::ClipOf(State state) const {
  return ContainerManager::EffectsTransitions().GetContainer(_sheet).Get(stepOf(state).clip);
}

void AutoAimSwitch::Show() {
  const AutoAim& aim = *FindState();
  const Step& step = stepOf(aim.state);
  const Data::SimpleAnimation& clip = ClipOf(aim.state);
  const float part = std::min(aim.animationTime / clip.length, 1.f);
  const auto frame = static_cast<size_t>(part * static_cast<float>(clip.sprites.size()));
  _image->SetSprite(clip.sprites[std::min(frame, clip.sprites.size() - 1)]);
  const float rest = step.kind == Kind::Resting         ? 1
                     : step.kind == Kind::Waking        ? 1 - part
                     : step.kind == Kind::FallingAsleep ? part
                                                        : 0;
  _image->colour.a = std::lerp(1.f, _restingAlpha, rest);
}

}  // namespace Hud
