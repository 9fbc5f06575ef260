#include "ui/kit/StateFollowers.h"

#include "input/routing/Navigation.h"
#include "ui/Sounds.h"

namespace UI {

using enum SelectionState;

void AStateFollower::Awake() {
  auto* followed =
      _control ? dynamic_cast<ICSelectable*>(_control.Get()) : GetObject().GetComponentInParent<ICSelectable>();
  if (!followed) return;
  const auto tell = [this](SelectionState state) { return [this, state] { OnState(state); }; };
  Keep(followed->onActive.Subscribe(tell(Normal)));
  Keep(followed->onHover.Subscribe(tell(Highlighted)));
  Keep(followed->onPressed.Subscribe(tell(Pressed)));
  Keep(followed->onDisabled.Subscribe(tell(Disabled)));
}

// --- Colours

void AStateColour::OnState(SelectionState state) {
  const auto show = [this](const Engine::PaletteEntry& entry, const glm::vec4& colour) {
    Colour(entry.name.empty() ? colour : Engine::Palette::colour(entry.name));
  };
  if (state == Highlighted) return show(entries.highlighted, colours.highlighted);
  if (state == Pressed) return show(entries.pressed, colours.pressed);
  if (state == Disabled) return show(entries.disabled, colours.disabled);
  show(entries.normal, colours.normal);
}

void CButtonImageTint::Colour(const glm::vec4& colour) {
  if (!_image) _image = TryGetComponent<Engine::Image>();
  if (_image) _image->colour = colour;
}

void CButtonTextColor::Colour(const glm::vec4& colour) {
  if (!_text) _text = TryGetComponent<Engine::Text>();
  if (_text) _text->colour = colour;
}

void CButtonGraphicsColor::Awake() {
  RefillGraphics();
  AStateColour::Awake();
}

void CButtonGraphicsColor::RefillGraphics() {
  _additionalGraphics.clear();
  for (const Ref<SceneObject>& container : _additionalGraphicsContainers)
    if (container)
      for (Engine::Graphic* graphic : container->GetComponentsInChildren<Engine::Graphic>(true))
        _additionalGraphics.emplace_back(graphic);
}

void CButtonGraphicsColor::Colour(const glm::vec4& colour) {
  if (_retakingGraphics) RefillGraphics();
  for (const Ref<Engine::Graphic>& graphic : _additionalGraphics)
    if (graphic) graphic->colour = colour;
}

// --- Pictures, places, objects

void CSelectableImage::OnState(SelectionState state) {
  if (!_image) _image = TryGetComponent<Engine::Image>();
  if (!_image) return;
  const auto* control = GetObject().GetComponentInParent<Engine::Selectable>();
  const bool isSelected = _selectedSprite && control && control->GetState() == Engine::ControlState::Selected;
  _image->SetSprite(state == Highlighted ? isSelected ? _selectedSprite : _hoverSprite
                    : state == Pressed   ? _pressedSprite
                    : state == Disabled  ? _disabledSprite
                                         : _defaultSprite);
}

void SetActiveOnButton::OnState(SelectionState state) {
  GetObject().SetActive(state == Highlighted ? _hover
                        : state == Pressed   ? _pressed
                        : state == Disabled  ? _disabled
                                             : _active);
}

glm::vec3* CButtonLocalPosition::DeltaOf(SelectionState state) {
  switch (state) {
    case Normal:
      return &activeDelta;
    case Highlighted:
    case Selected:
      return &hoverDelta;
    case Pressed:
      return &pressedDelta;
    case Disabled:
      return &disabledDelta;
    default:
      return nullptr;
  }
}

void CButtonLocalPosition::Set(SelectionState state, const glm::vec3& delta) {
  glm::vec3* place = DeltaOf(state);
  if (!place) return;
  *place = delta;
  if (place == DeltaOf(_currentState)) SetState(state);
}

void CButtonLocalPosition::SetState(SelectionState state) {
  const glm::vec3* delta = DeltaOf(state);
  if (!delta) return;
  const glm::vec3 before = std::exchange(_moved, *delta);
  GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() - before + *delta);
}

void CButtonLocalPosition::OnState(SelectionState state) {
  if (!IsActiveAndEnabled()) return;
  _currentState = state;
  SetState(state);
}

// --- Sounds

constexpr double SILENCE = 0.1;  // seconds in which a screen that opens finds out where to begin

// The hover that a screen begins with, that follows a press or goes on is silent; so is a mark that moves by itself, as
// when a press closes the screen.
void CSelectableSound::OnState(SelectionState state) {
  const auto* control = GetObject().GetComponentInParent<Engine::Selectable>();
  if (control && control->GetState() == Engine::ControlState::Normal) state = Normal;  // whatever it looks like
  const SelectionState before = std::exchange(_state, state);
  if (before == state) return;
  if (state == Pressed) PlaySound(_clickSound);
  const bool isNew = Engine::Clock::unscaledTime() < _shownAt + SILENCE;
  const bool isSelected = control && control->GetState() == Engine::ControlState::Selected;
  const bool isLed = !isSelected || InputRouting::NavigationRouter::IsLed();
  if (state == Highlighted && before != Pressed && !isNew && isLed) PlaySound(_hoverSound);
}

void CSelectableSound::PlaySound(ButtonSound sound) const {
  if (sound != None) playSound(sound == Hover ? "hover" : "click_sound");
}

}  // namespace UI
