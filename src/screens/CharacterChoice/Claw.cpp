#include "screens/CharacterChoice/Claw.h"

#include "engine/canvas/Rect.h"

namespace Screens {

namespace {

constexpr float GRIP = -30;                                                    // where the icon hangs
constexpr std::array BOBBING{-33.8f, -37.8f, -38.8f, -35.8f, -34.7f, -35.8f};  // with the claw, by "run_icon_0" to 5

}  // namespace

void Claw::Start() {
  Keep(_claw->Happened.Subscribe([this](const std::string& event) { Process(event); }));
  if (_state == ClawState::Idle) _claw->Play("idle");
}

void Claw::PlayAnimation(const Engine::Sprite* sprite) {
  if (std::exchange(_newIcon, sprite) == sprite && !_first) return;
  if (std::exchange(_first, false)) {
    _icon->SetSprite(sprite);
    _icon->SetEnabled(true);
    return;
  }
  if (_state == ClawState::Idle || _state == ClawState::Out) {
    _claw->Play("in");
    _state = ClawState::In;
    _iconChanged = false;
  } else if (_state == ClawState::Run && _iconChanged) {
    Run();
  }
}

void Claw::Run() {
  _icon->SetEnabled(false);
  _claw->Play("run");
  _state = ClawState::Run;
  _iconChanged = false;
}

void Claw::Process(std::string_view event) {
  constexpr std::string_view BOB = "run_icon_";
  if (event == "in-0") {
    Run();
  } else if (event == "AnimationEventCallback") {
    _icon->SetSprite(_newIcon);
    _icon->SetEnabled(true);
    _iconChanged = true;
    PlaceIcon(GRIP);
  } else if (event.starts_with(BOB)) {
    const auto step = static_cast<size_t>(event[BOB.size()] - '0');
    if (step < BOBBING.size()) PlaceIcon(BOBBING[step]);
  } else if (event == "run-0") {
    _claw->Play("out");
    _state = ClawState::Out;
  } else if (event == "out-0") {
    _claw->Play("idle");
    _iconChanged = false;
    _state = ClawState::Idle;
  }
}

void Claw::PlaceIcon(float y) const {
  auto& rect = _icon->GetComponent<Engine::Rect>();
  rect.SetAnchoredPosition({rect.GetAnchoredPosition().x, y});
}

}  // namespace Screens
