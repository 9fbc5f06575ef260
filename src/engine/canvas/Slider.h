#pragma once
// Controls with a value from 0 to 1 that follows the pointer along them.

#include "engine/canvas/Selectable.h"
#include "engine/scene/BoundEvent.h"

namespace Engine {

// Runs from left to right. Its fill ends, and its handle stands, at the value's place within what they stand in.
class Slider : public Selectable {
 public:
  BoundEvent<float> valueChanged;

  float GetValue() const { return value; }
  void SetValue(float newValue);  // cut to 0 and 1

  void Awake() override;
  bool OnPointerDown(const PointerEvent& event) override;
  bool OnDragStart(const PointerEvent& event) override { return CanAct(event); }
  void OnDrag(const PointerEvent& event) override { Follow(event); }

 private:
  void Follow(const PointerEvent& event);
  void Show();

  float value = 0;
  OptionalRef<Rect> fill;
  OptionalRef<Rect> handle;

  EDITOR(Slider, Selectable, value, fill, handle, valueChanged)
  BINDABLE(Slider, Selectable, SetValue)
};

ENUM(BarDirection, LeftToRight, BottomToTop)

// Its handle covers the part that is in sight, within what it stands in.
class ScrollBar : public Selectable {
 public:
  BoundEvent<float> valueChanged;

  float GetValue() const { return value; }
  void SetValue(float newValue);  // 0: the beginning is in sight, 1: the end
  float GetSize() const { return size; }
  void SetSize(float newSize);
  void SetHandle(Rect* rect, BarDirection runs);

  void Awake() override;
  bool OnPointerDown(const PointerEvent& event) override;
  bool OnDragStart(const PointerEvent& event) override { return CanAct(event); }
  void OnDrag(const PointerEvent& event) override;

 private:
  int Axis() const { return direction == BarDirection::LeftToRight ? 0 : 1; }
  void Show();

  float value = 0;
  float size = 0.2f;
  BarDirection direction = BarDirection::LeftToRight;
  Ref<Rect> handle;
  float _heldValue = 0;  // and where the pointer was then, in parts of the bar
  float _heldAt = 0;

  EDITOR(ScrollBar, Selectable, value, size, direction, handle, valueChanged)
  BINDABLE(ScrollBar, Selectable, SetValue)
};

}  // namespace Engine
