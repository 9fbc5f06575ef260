#pragma once
// A window onto something larger. Its content moves by drag, wheel, bars and code, but never further than to its ends;
// one that fits stays at the left and at the top.
//
//   { "name": "list", "ScrollView": { "viewport": "@list/view", "content": "@list/view/all", "horizontal": false },
//     "children": [ { "name": "view", "Rect": { "at": "Fill" }, "RectMask": {}, "children": [ { "name": "all" } ] } ] }

#include "engine/canvas/Interface.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/Slider.h"

namespace Engine {

class ScrollView : public Component, public IPointerHandler {
 public:
  // The new position, once a frame at most.
  BoundEvent<glm::vec2> valueChanged;

  Rect* GetViewport() const;  // else its own
  Rect* GetContent() const { return content.Get(); }
  void SetContent(Rect* value) { content = value; }
  void SetBar(int axis, ScrollBar* bar);
  bool IsHorizontal() const { return horizontal; }
  bool IsVertical() const { return vertical; }

  // x: 0 at the left end, 1 at the right; y: 0 at the bottom, 1 at the top.
  glm::vec2 GetNormalizedPosition() const;
  void SetNormalizedPosition(glm::vec2 position);
  // Stops a content that still glides after a drag.
  void Stop() { _speed = glm::vec2(0); }

  void Awake() override { Rect::Ensure(GetObject()); }
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  bool OnPointerCatch(const PointerEvent& event) override;
  bool OnDragStart(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;
  bool OnWheel(const PointerEvent& event) override;

 private:
  // How much of the content lies beyond the viewport's left and lower side, and beyond both sides together.
  struct Overhang {
    glm::vec2 low{0}, all{0};
  };
  Overhang GetOverhang() const;
  glm::vec2 ToUnits(glm::vec2 screenDistance) const;
  void Move(glm::vec2 distance);  // along the axes it scrolls
  void Settle();
  void FollowBars();
  void MoveToBar(int axis, float value);

  OptionalRef<Rect> viewport;
  Ref<Rect> content;
  bool horizontal = true;
  bool vertical = true;
  OptionalRef<ScrollBar> horizontalBar;
  OptionalRef<ScrollBar> verticalBar;
  float wheelStep = 24;  // units a notch

  glm::vec2 _speed{0};  // units a second
  bool _isDragged = false;
  glm::vec2 _dragged{0};  // in this frame
  glm::vec2 _told{-1};
  Subscription _settled;
  std::array<Subscription, 2> _barsMoved;

  EDITOR(ScrollView, Component, viewport, content, horizontal, vertical, horizontalBar, verticalBar, wheelStep,
         valueChanged)
};

}  // namespace Engine
