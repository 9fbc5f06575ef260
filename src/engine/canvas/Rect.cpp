#include "engine/canvas/Rect.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"

namespace Engine {
namespace {

struct AnchorPoints {
  glm::vec2 min, max;
};

AnchorPoints pointsOf(Anchor anchor) {
  switch (anchor) {
    case Anchor::Top:
      return {{0, 1}, {1, 1}};
    case Anchor::Bottom:
      return {{0, 0}, {1, 0}};
    case Anchor::Left:
      return {{0, 0}, {0, 1}};
    case Anchor::Right:
      return {{1, 0}, {1, 1}};
    case Anchor::Fill:
      return {{0, 0}, {1, 1}};
    default:
      break;
  }
  const int index = static_cast<int>(anchor);  // rows from the top, three in each
  const glm::vec2 point(static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2);
  return {point, point};
}

}  // namespace

glm::vec2 pivotOf(Anchor anchor) {
  const AnchorPoints points = pointsOf(anchor);
  return (points.min + points.max) * 0.5f;
}

Rect* Rect::Of(const SceneObject* object) {
  if (!object) return nullptr;
  const ComponentClass* const type = &classOf<Rect>();
  for (Component* component : object->GetComponents())
    if (&component->GetClass() == type) return static_cast<Rect*>(component);
  return nullptr;
}

Rect& Rect::Ensure(SceneObject& object) {
  Rect* rect = Of(&object);
  return rect ? *rect : object.AddComponent<Rect>();
}

uint64_t Rect::SerialOfParent() const {
  const SceneObject* parent = GetObject().GetParent();
  return parent ? parent->GetSerial() : 0;
}

// The point between the anchors from which the position counts, as the parent sees it.
glm::vec2 Rect::Origin() const {
  const Rect* parent = Of(GetObject().GetParent());
  if (!parent) return glm::vec2(0);
  return (_anchorMin + (_anchorMax - _anchorMin) * _pivot - parent->_pivot) * parent->GetSize();
}

glm::vec2 Rect::GetAnchoredPosition() const {
  const Transform& transform = GetTransform();
  if (transform.GetMoves() == _moves) return _position;
  const glm::vec2 place = transform.GetLocalPosition();
  if (_parent == SerialOfParent()) return _position + place - _place;
  // Content may have given it no more than a depth.
  const bool isUntouched = _parent == nowhere && place == _place;
  return isUntouched ? _position : place - Origin();
}

void Rect::TakeMoves() {
  _position = GetAnchoredPosition();
  _place = GetTransform().GetLocalPosition();
  _moves = GetTransform().GetMoves();
}

void Rect::Place() {
  TakeMoves();
  const Rect* parent = Of(GetObject().GetParent());
  _place = Origin() + _position;
  Transform& transform = GetTransform();
  transform.SetLocalPosition({_place, transform.GetLocalPosition().z});
  _moves = transform.GetMoves();

  glm::vec2 size = (parent ? (_anchorMax - _anchorMin) * parent->GetSize() : glm::vec2(0)) + _sizeDelta;
  size = {bounded(size.x), bounded(size.y)};
  const bool isElsewhere = std::exchange(_parent, SerialOfParent()) != SerialOfParent();
  const glm::bvec2 isResized = glm::notEqual(std::exchange(_size, size), size);
  const bool isShifted = std::exchange(_placedPivot, _pivot) != _pivot;
  if (!isElsewhere && !any(isResized) && !isShifted) return;
  const SceneObject& object = GetObject();
  for (size_t i = 0; i < object.GetChildren().size(); ++i)
    if (Rect* child = Of(object.GetChildren()[i])) child->Place();
  if (any(isResized)) Layout::onResized(*this, isResized);
}

// Sizes also hold for objects that have never woken.
void Rect::Settle() const {
  if (_parent != SerialOfParent()) const_cast<Rect*>(this)->Place();
}

void Rect::SetAnchors(glm::vec2 min, glm::vec2 max) {
  TakeMoves();
  _anchorMin = min;
  _anchorMax = max;
  Place();
}

void Rect::SetPivot(glm::vec2 pivot) {
  TakeMoves();
  _pivot = pivot;
  Place();
}

void Rect::SetAnchoredPosition(glm::vec2 position) {
  TakeMoves();
  _position = position;
  Place();
}

glm::vec3 Rect::GetAnchoredPosition3D() const { return {GetAnchoredPosition(), GetTransform().GetLocalPosition().z}; }

void Rect::SetAnchoredPosition3D(const glm::vec3& position) {
  SetAnchoredPosition(position);
  GetTransform().SetLocalPosition({_place, position.z});
  _moves = GetTransform().GetMoves();
}

void Rect::SetSizeDelta(glm::vec2 delta) {
  TakeMoves();
  _sizeDelta = delta;
  Place();
}

void Rect::SetOffsets(glm::vec2 lower, glm::vec2 upper) {
  TakeMoves();
  _sizeDelta = upper - lower;
  _position = lower + _pivot * _sizeDelta;
  Place();
}

glm::vec2 Rect::GetSize() const {
  Settle();
  return _size;
}

void Rect::SetSize(glm::vec2 size) {
  const Rect* parent = Of(GetObject().GetParent());
  SetSizeDelta(size - (parent ? (_anchorMax - _anchorMin) * parent->GetSize() : glm::vec2(0)));
}

void Rect::SetInset(int axis, float distance, std::optional<float> size) {
  const float length = size.value_or(GetSize()[axis]);
  TakeMoves();
  const bool fromTop = axis == 1;
  _anchorMin[axis] = _anchorMax[axis] = fromTop ? 1.f : 0.f;
  _sizeDelta[axis] = length;
  _position[axis] = fromTop ? -distance - (1 - _pivot[axis]) * length : distance + _pivot[axis] * length;
  Place();
}

glm::vec4 Rect::GetArea() const {
  const glm::vec2 size = GetSize();
  return {-_pivot * size, size};
}

bool Rect::Contains(glm::vec2 worldPoint) const {
  const glm::vec4 area = GetArea();
  const glm::vec2 point = glm::vec2(GetTransform().ToLocal({worldPoint, 0})) - glm::vec2(area);
  return point.x >= 0 && point.y >= 0 && point.x < area.z && point.y < area.w;
}

std::array<glm::vec3, 4> Rect::GetCorners() const {
  const glm::vec4 area = GetArea();
  const glm::mat4& place = GetTransform().GetMatrix();
  const auto corner = [&](float x, float y) { return glm::vec3(place * glm::vec4(x, y, 0, 1)); };
  return {corner(area.x, area.y), corner(area.x, area.y + area.w), corner(area.x + area.z, area.y + area.w),
          corner(area.x + area.z, area.y)};
}

glm::vec2 Rect::GetMiddle() const {
  const auto corners = GetCorners();
  return (corners[0] + corners[2]) / 2.f;
}

void Rect::OnEnable() {
  Canvas::onChanged(GetObject());
  Layout::onChildChanged(*this);
}

void Rect::OnDisable() {
  Canvas::onChanged(GetObject());
  Layout::onChildChanged(*this);
}

void Rect::OnParentChanged() {
  Place();
  Canvas::onChanged(GetObject());
  Layout::onChildChanged(*this);
}

void Rect::OnChildrenChanged() {
  Canvas::onChanged(GetObject());
  Layout::onChanged(GetObject());
}

// Content says where a rectangle is in whichever way is shortest; what is copied is the result.
void Rect::listEditorFields(std::vector<EditorField>& fields) {
  const auto nothing = [](Component&, const Copies&) {};
  const auto isMissing = [](const Component&) { return false; };
  const auto add = [&](std::string_view name, void (*read)(Component&, const ContentValue&)) {
    fields.push_back({name, read, [](Component&, const Component&) {}, nothing, isMissing});
  };
  // Margins fix the position by the pivot and size there are, so nothing of these may follow.
  static const auto before = [](Component& component, const ContentValue& value) -> Rect& {
    Rect& rect = static_cast<Rect&>(component);
    if (rect._hasMargins) value.Fail("\"margins\" come last");
    return rect;
  };
  add("at", [](Component& to, const ContentValue& value) {
    Rect& rect = before(to, value);
    Anchor anchor{};
    readField(value, anchor);
    rect._anchorMin = pointsOf(anchor).min;
    rect._anchorMax = pointsOf(anchor).max;
    rect._pivot = pivotOf(anchor);
  });
  add("anchorMin", [](Component& to, const ContentValue& value) { readField(value, before(to, value)._anchorMin); });
  add("anchorMax", [](Component& to, const ContentValue& value) { readField(value, before(to, value)._anchorMax); });
  add("pivot", [](Component& to, const ContentValue& value) { readField(value, before(to, value)._pivot); });
  add("position", [](Component& to, const ContentValue& value) { readField(value, before(to, value)._position); });
  add("size", [](Component& to, const ContentValue& value) { readField(value, before(to, value)._sizeDelta); });
  add("margins", [](Component& to, const ContentValue& value) {
    glm::vec4 margins;
    readField(value, margins);
    Rect& rect = static_cast<Rect&>(to);
    const glm::vec2 lower(margins.x, margins.y), upper(-margins.z, -margins.w);
    rect._sizeDelta = upper - lower;
    rect._position = lower + rect._pivot * rect._sizeDelta;
    rect._hasMargins = true;
  });
  fields.back().copy = [](Component& copy, const Component& original) {
    Rect& to = static_cast<Rect&>(copy);
    const Rect& from = static_cast<const Rect&>(original);
    to._anchorMin = from._anchorMin;
    to._anchorMax = from._anchorMax;
    to._pivot = from._pivot;
    to._position = from.GetAnchoredPosition();
    to._sizeDelta = from._sizeDelta;
    to._place = to.GetTransform().GetLocalPosition();
    to._moves = to.GetTransform().GetMoves();
  };
}

}  // namespace Engine
