#include "ui/kit/TooltipTrigger.h"

#include "engine/device/Screen.h"
#include "engine/loop/Clock.h"
#include "worlds/WorldManager.h"

namespace UI {

using namespace InputRouting;
using Managers::WorldManager;

namespace {

Norvec::World* inputWorld() { return WorldManager::GetWorld(Global::Worlds::INPUT); }

glm::vec2 toFraction(glm::vec2 pixels) { return pixels / glm::vec2(Engine::Screen::size()); }

}  // namespace

Surroundings ExplainedBeside::GetSurroundings() const {
  const auto sidesOf = [](const Engine::Rect& rect) {
    const auto corners = rect.GetCorners();
    return glm::vec4(toFraction(corners[0]), toFraction(corners[2]));
  };
  Surroundings around{sidesOf(_area ? *_area : *Engine::Rect::Of(&GetObject()))};
  for (const auto& other : _others) around.others.push_back(sidesOf(*other));
  return around;
}

void TooltipTrigger::SetActive(bool value) {
  if (_model) _model->active = value;
}

void TooltipTrigger::Show(glm::vec2 position) {
  const bool isFirst = !std::exchange(_shown, true);
  Norvec::World* input = inputWorld();
  if (!input) return;
  const Data::Messages::ShowTooltipMessage message{.position = position,
                                                   .relativePosition = _relativePosition,
                                                   .tooltip = _model,
                                                   .type = type,
                                                   .firstCall = isFirst};
  const auto* group = GetObject().GetComponentInParent<ExplainedBeside>();
  group ? input->Publish(ShowTooltipBesideMessage{message, group->GetSurroundings()}) : input->Publish(message);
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
  state.isReading = true;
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
    if (isFocused()) Focus();
  };
  _pending.StartUnlessRunning(this, show, Engine::Segment::RealTime);
  return true;
}

void TooltipTrigger::Focus() {
  if (!_model || !_model->active) return Hide();
  const Norvec::World* input = inputWorld();
  if (!input || input->Get<Data::Components::InputSourceComponent>().hasPointer) return;
  _following.Restart(
      this, [this] { return FollowAnchor(); }, Engine::Segment::RealTime);
}

// The window may change its size, and a list may scroll.
Engine::Routine TooltipTrigger::FollowAnchor() {
  std::optional<glm::vec2> shownAt;
  do {
    const glm::vec2 anchor = GetAnchor();
    if (std::exchange(shownAt, anchor) != anchor) Show(toFraction(anchor));
    co_await Engine::Wait::frame();
  } while (_shown);
}

void TooltipTrigger::Unfocus() {
  _pending.Stop();
  _following.Stop();
  Hide();
}

// The point of its rectangle beside which the tooltip stands, in pixels.
glm::vec2 TooltipTrigger::GetAnchor() const {
  using enum Global::UI::RelativePosition;
  static const std::map<Global::UI::RelativePosition, glm::vec2> points{
      {Top, {0.5f, 1}},   {Bottom, {0.5f, 0}},  {Left, {0, 0.5f}},     {Right, {1, 0.5f}},        {TopLeft, {0, 1}},
      {TopRight, {1, 1}}, {BottomLeft, {0, 0}}, {BottomRight, {1, 0}}, {Default, glm::vec2(0.5f)}};
  const auto corners = Engine::Rect::Of(&GetObject())->GetCorners();
  return mix(glm::vec2(corners[0]), glm::vec2(corners[2]), points.at(_relativePosition));
}

bool TooltipTrigger::OnBecameActive() {
  TryShowTooltip();
  return false;
}

// A pointer reads until it leaves, and a finger longer: that has only let go.
bool TooltipTrigger::OnBecameInactive() {
  if (IsContextActive() && !GetUIContext()->HasPointer()) Unfocus();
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
  if (!_trigger) _trigger = TryGetComponent<TooltipTrigger>();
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
