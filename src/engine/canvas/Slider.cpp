#include "engine/canvas/Slider.h"

namespace Engine {
namespace {

// Where a point of the screen lies along a rectangle, from 0 to 1 and beyond.
float partOf(const Rect& rect, int axis, glm::vec2 point) {
  const glm::vec4 area = rect.GetArea();
  const float length = axis == 0 ? area.z : area.w;
  return length > 0 ? (rect.GetTransform().ToLocal({point, 0})[axis] - area[axis]) / length : 0;
}

// The rectangle in which a handle moves.
const Rect* trackOf(const Ref<Rect>& handle) { return handle ? Rect::Of(handle->GetObject().GetParent()) : nullptr; }

void setAnchors(Rect& rect, int axis, float from, float to) {
  glm::vec2 min = rect.GetAnchorMin(), max = rect.GetAnchorMax();
  min[axis] = from;
  max[axis] = to;
  rect.SetAnchors(min, max);
}

}  // namespace

void Slider::Awake() {
  Selectable::Awake();
  value = glm::clamp(value, 0.f, 1.f);
  Show();
}

void Slider::SetValue(float newValue) {
  newValue = glm::clamp(newValue, 0.f, 1.f);
  if (std::exchange(value, newValue) == newValue) return;
  Show();
  valueChanged(value);
}

void Slider::Show() {
  if (fill) setAnchors(*fill, 0, 0, value);
  if (handle) setAnchors(*handle, 0, value, value);
}

bool Slider::OnPointerDown(const PointerEvent& event) {
  const Ref<Slider> self = this;
  if (CanAct(event)) Follow(event);
  return !self || Selectable::OnPointerDown(event);
}

void Slider::Follow(const PointerEvent& event) {
  if (!IsInteractable()) return;
  const Rect* track = trackOf(handle ? handle : fill);
  if (!track) track = Rect::Of(&GetObject());
  SetValue(partOf(*track, 0, event.position));
}

void ScrollBar::Awake() {
  Selectable::Awake();
  Show();
}

void ScrollBar::SetValue(float newValue) {
  newValue = glm::clamp(newValue, 0.f, 1.f);
  if (std::exchange(value, newValue) == newValue) return;
  Show();
  valueChanged(value);
}

void ScrollBar::SetSize(float newSize) {
  newSize = glm::clamp(newSize, 0.f, 1.f);
  if (std::exchange(size, newSize) != newSize) Show();
}

void ScrollBar::SetHandle(Rect* rect, BarDirection runs) {
  handle = rect;
  direction = runs;
  Show();
}

void ScrollBar::Show() {
  if (!handle) return;
  const float start = value * (1 - size);
  setAnchors(*handle, Axis(), start, start + size);
}

// A press beside the handle brings the handle there; a drag then moves it along.
bool ScrollBar::OnPointerDown(const PointerEvent& event) {
  const Ref<ScrollBar> self = this;
  const Rect* track = trackOf(handle);
  if (track && CanAct(event)) {
    const float at = partOf(*track, Axis(), event.position);
    const float start = value * (1 - size);
    if ((at < start || at > start + size) && size < 1) SetValue((at - size / 2) / (1 - size));
    _heldValue = value;
    _heldAt = at;
  }
  return !self || Selectable::OnPointerDown(event);
}

void ScrollBar::OnDrag(const PointerEvent& event) {
  const Rect* track = trackOf(handle);
  if (!track || !IsInteractable() || size >= 1) return;
  SetValue(_heldValue + (partOf(*track, Axis(), event.position) - _heldAt) / (1 - size));
}

}  // namespace Engine
