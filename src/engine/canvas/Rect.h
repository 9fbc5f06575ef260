#pragma once
// The rectangle of an interface object. It hangs on its parent's rectangle by anchors and follows it at once; the
// object's transform stands at its pivot. Sizes are in canvas units, y points up.
//
//   "Rect": { "at": "Top", "position": [0, -8], "size": [0, 20] }  // as wide as the parent, 20 high, 8 below its top
//   "Rect": { "at": "Fill", "margins": [4, 4, 4, 20] }             // left, bottom, right, top
//
// "at" names the anchors and the pivot together; "anchorMin", "anchorMax" and "pivot" after it say them in numbers.

#include <array>
#include <optional>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/Event.h"
#include "engine/scene/Component.h"

namespace Engine {

class LayoutGroup;
class SizeFitter;

// What something needs along one axis, where 0 is width and 1 is height.
struct Extent {
  float least = 0, preferred = 0;
  bool operator==(const Extent&) const = default;
};

// Keeps lengths to what a screen can mean. One that grew until it is no number would never be equal to itself, and the
// layout would never come to rest.
inline float bounded(float length) {
  constexpr float most = 1e6f;
  return std::max(-most, std::min(most, length));
}

// Nine points of a rectangle, its four sides, and all of it.
ENUM(Anchor, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
     LowerRight, Top, Bottom, Left, Right, Fill)

// The point, from (0, 0) at the lower left to (1, 1); the middle of a side.
glm::vec2 pivotOf(Anchor anchor);

class Rect final : public Component {
 public:
  // An object's rectangle; none without one.
  static Rect* Of(const SceneObject* object);
  // The same for objects of the interface: those that come without one get it.
  static Rect& Ensure(SceneObject& object);

  // Two points of the parent's rectangle, in parts of its width and height.
  glm::vec2 GetAnchorMin() const { return _anchorMin; }
  glm::vec2 GetAnchorMax() const { return _anchorMax; }
  void SetAnchorMin(glm::vec2 anchor) { SetAnchors(anchor, _anchorMax); }
  void SetAnchorMax(glm::vec2 anchor) { SetAnchors(_anchorMin, anchor); }
  void SetAnchors(glm::vec2 min, glm::vec2 max);
  // The point of its own rectangle that stands where the object stands, in parts of its size. It may lie outside.
  glm::vec2 GetPivot() const { return _pivot; }
  void SetPivot(glm::vec2 pivot);
  // Of the pivot, from the same point between the anchors.
  glm::vec2 GetAnchoredPosition() const;
  void SetAnchoredPosition(glm::vec2 position);
  glm::vec3 GetAnchoredPosition3D() const;
  void SetAnchoredPosition3D(const glm::vec3& position);
  // By how much it is larger than the space between its anchors.
  glm::vec2 GetSizeDelta() const { return _sizeDelta; }
  void SetSizeDelta(glm::vec2 delta);

  // The lower left corner from the lower anchor, and the upper right one from the upper anchor. Setting one keeps the
  // other.
  glm::vec2 GetLowerOffset() const { return GetAnchoredPosition() - _pivot * _sizeDelta; }
  glm::vec2 GetUpperOffset() const { return GetAnchoredPosition() + (1.f - _pivot) * _sizeDelta; }
  void SetLowerOffset(glm::vec2 offset) { SetOffsets(offset, GetUpperOffset()); }
  void SetUpperOffset(glm::vec2 offset) { SetOffsets(GetLowerOffset(), offset); }

  glm::vec2 GetSize() const;
  // Keep the anchors.
  void SetSize(glm::vec2 size);
  void SetWidth(float width) { SetSize({width, GetSize().y}); }
  void SetHeight(float height) { SetSize({GetSize().x, height}); }

  // Puts it at a distance from the parent's left (axis 0) or upper side (axis 1), with that size or the one it has.
  void SetInset(int axis, float distance, std::optional<float> size);

  // In the object's own space: left, bottom, width, height.
  glm::vec4 GetArea() const;
  bool Contains(glm::vec2 worldPoint) const;
  // In the world: lower left, upper left, upper right, lower right.
  std::array<glm::vec3, 4> GetCorners() const;
  glm::vec2 GetMiddle() const;

  // Its own size has changed. When a layout did it, raised after that.
  Event<> Resized;

  void Awake() override { Place(); }
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;
  void OnChildrenChanged() override;

  static void listEditorFields(std::vector<EditorField>& fields);

 private:
  friend struct LayoutWork;
  friend class Canvas;

  void SetOffsets(glm::vec2 lower, glm::vec2 upper);
  glm::vec2 Origin() const;
  void TakeMoves();
  // Works out size and place, and hands them on to the children.
  void Place();
  void Settle() const;
  uint64_t SerialOfParent() const;

  glm::vec2 _anchorMin{0.5f}, _anchorMax{0.5f}, _pivot{0.5f}, _position{0}, _sizeDelta{0};
  bool _hasMargins = false;  // while content is read

  // As it stands now. The object may also be moved by its transform: that counts as a new anchored position.
  static constexpr uint64_t nowhere = UINT64_MAX;
  glm::vec2 _size{0}, _placedPivot{0}, _place{0};  // the last is the object's local position
  uint32_t _moves = 0;
  uint64_t _parent = nowhere;  // its serial, once it was placed

  uint32_t _drawingOrder = 0;  // on its canvas

  // Belongs to the layout; see Layout.cpp.
  struct LayoutState {
    Ref<LayoutGroup> group;
    Ref<SizeFitter> fitter;
    std::array<Extent, 2> extents;
    glm::bvec2 isMeasured{false};
    uint8_t waiting = 0;  // for which steps
  } _layout;

  KNOWN_TO_CONTENT(Rect)
};

}  // namespace Engine
