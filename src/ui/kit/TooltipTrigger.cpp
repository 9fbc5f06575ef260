#include "ui/kit/TooltipTrigger.h"

#include "data/Messages.h"
#include "engine/canvas/Rect.h"
#include "engine/device/Screen.h"
#include "engine/loop/Clock.h"
#include "worlds/WorldManager.h"

namespace UI {

using namespace ScenoComponents;
using Managers::WorldManager;

namespace {

Norvec::World* inputWorld() { return WorldManager::GetWorld(Global::Worlds::INPUT); }

}  // namespace

void TooltipTrigger::SetActive(bool value) {
  if (_model) _model->active = value;
}

void TooltipTrigger::Show(glm::vec2 position) {
  const bool isFirst = !std::exchange(_shown, true);
  if (Norvec::World* input = inputWorld())
    input->Publish(Data::Messages::ShowTooltipMessage{.position = position,
                                                      .relativePosition = _relativePosition,
                                                      .tooltip = _model,
                                                      .type = type,
                                                      .firstCall = isFirst});
}

void TooltipTrigger::Hide() {
  _elapsed = 0;
  if (!std::exchange(_shown, false)) return;
  if (Norvec::World* input = inputWorld()) input->Publish(Data::Messages::HideTooltipMessage{});
}

// --- For pointers

void TooltipTrigger::OnEnter(InputState&) { _elapsed = -Engine::Clock::unscaledDeltaTime(); }

bool TooltipTrigger::OnOver(InputState& state) {
  _elapsed += Engine::Clock::unscaledDeltaTime();
  if (_elapsed < _wait) return false;
  if (!_model || !_model->active) {
    Hide();
    return false;
  }
  Show(state.viewportMousePos);
  state.isReading |= !GetComponent<IHoldable>();
  return true;
}

// --- For keys and pads

bool TooltipTrigger::TryShowTooltip() {
  const auto isFocused = [this] {
    return IsContextActive() && IsActive() && GetUIContext() && GetUIContext()->IsScreenActive();
  };
  if (!isFocused()) return false;
  const auto show = [this, isFocused]() -> Engine::Routine {
    co_await Engine::Wait::frame();  // until everything has its place
    if (isFocused() && !_shown) Focus();
  };
  _pending.StartUnlessRunning(this, show, Engine::Segment::RealTime);
  return true;
}

void TooltipTrigger::Focus() {
  if (!_model || !_model->active) return Hide();
  const Norvec::World* input = inputWorld();
  if (input && !input->Get<Data::Components::InputSourceComponent>().hasPointer) Show(GetAnchor());
}

void TooltipTrigger::Unfocus() {
  _pending.Stop();
  Hide();
}

// The point of its rectangle beside which the tooltip stands, as a fraction of the screen.
glm::vec2 TooltipTrigger::GetAnchor() const {
  using enum Global::UI::RelativePosition;
  static const std::map<Global::UI::RelativePosition, glm::vec2> points{
      {Top, {0.5f, 1}},   {Bottom, {0.5f, 0}},  {Left, {0, 0.5f}},     {Right, {1, 0.5f}},        {TopLeft, {0, 1}},
      {TopRight, {1, 1}}, {BottomLeft, {0, 0}}, {BottomRight, {1, 0}}, {Default, glm::vec2(0.5f)}};
  const auto corners = Engine::Rect::Of(&GetObject())->GetCorners();
  return mix(glm::vec2(corners[0]), glm::vec2(corners[2]), points.at(_relativePosition)) /
         glm::vec2(Engine::Screen::size());
}

bool TooltipTrigger::OnBecameActive() {
  TryShowTooltip();
  return false;
}

bool TooltipTrigger::OnBecameInactive() {
  if (IsContextActive()) Unfocus();
  return false;
}

bool TooltipTrigger::On(ScreenActivationData& screen) {
  using enum ScreenActivation;
  if (screen.action == Blocked || screen.action == BeforeDeactivation) {
    Unfocus();
  } else {
    TryShowTooltip();
  }
  return false;
}

// Keys that take the lead see what they stand on.
bool TooltipTrigger::On(SourceChangedData& source) {
  if (source.hasPointer || !TryShowTooltip()) Unfocus();
  return false;
}

// --- Texts

void TooltipModelProvider::Awake() {
  if (!_trigger) return;
  auto model = std::make_shared<Tooltip>();
  model->dirty = false;
  _trigger->SetModel(std::move(model));
}

Tooltip& LocalizedTooltip::GetModel() {
  if (_model) return *_model;
  if (!_trigger) _trigger = GetComponent<TooltipTrigger>();
  _model = std::make_shared<Tooltip>();
  _model->key = _key;
  _model->active = !_key.empty();
  if (_trigger) _trigger->SetModel(_model);
  return *_model;
}

void LocalizedTooltip::Set(std::string_view key) {
  if (key == _key) return;
  Tooltip& model = GetModel();
  model.key = _key = key;
  model.active = model.dirty = !key.empty();
}

void LocalizedTooltip::SetVar(std::string_view name, const Core::TextValue& value) {
  Tooltip& model = GetModel();
  const auto known = model.vars.find(name);
  if (known != model.vars.end() && known->second == value) return;
  model.vars.insert_or_assign(std::string(name), value);
  model.dirty = true;
}

}  // namespace UI
