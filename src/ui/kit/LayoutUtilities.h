#pragma once
// Small helpers of layouts: equal columns, colliders and rectangles that follow others.

#include "engine/canvas/Layout.h"
#include "engine/shape/Collider2D.h"

namespace UI {

using Engine::OptionalRef;
using Engine::Rect;
using Engine::Ref;

// Makes all children of a row or column as large as the largest.
class ContentSizeEqualizer final : public Engine::Component {
 public:
  void Awake() override;

 private:
  OptionalRef<Engine::LinearLayout> _layoutGroup;  // else the one on its object
  EDITOR(ContentSizeEqualizer, Component, _layoutGroup)
};

// Keeps its object's box collider as large as the rectangle, less what the graphics on it leave to the pointer.
class ResizingCollider final : public Engine::Component {
 public:
  void SetBonusSize(glm::vec2 bonusSize);
  void Start() override;

 private:
  void Fit();

  glm::vec2 _bonusSize{0}, _bonusOffset{0};
  EDITOR(ResizingCollider, Component, _bonusSize, _bonusOffset)
};

// The base of rectangles that follow others, whatever their own parents do.
class BaseRectStretcher : public Engine::Component {
 public:
  virtual void Stretch() = 0;
  void OnEnable() override;
  void OnDisable() override { _settled.Dispose(); }

 private:
  Engine::Subscription _settled;
};

// Covers a rectangle further up.
class RectStretcher final : public BaseRectStretcher {
 public:
  void Stretch() override;

 private:
  Ref<Rect> _parent;
  EDITOR(RectStretcher, BaseRectStretcher, _parent)
};

// Gives the rectangles at its sides the width by which another is wider than its own.
class RectSidesStretcher final : public BaseRectStretcher {
 public:
  void Stretch() override;

 private:
  Ref<Rect> _target;
  OptionalRef<Rect> _left, _right;
  EDITOR(RectSidesStretcher, BaseRectStretcher, _target, _left, _right)
};

// Switches all colliders on and below its object: take it for a panel that must not be hit while it fades.
class ColliderManager final : public Engine::Component {
 public:
  void EnableAll() { SetAll(true); }
  void DisableAll() { SetAll(false); }
  void Awake() override;

 private:
  void SetAll(bool enabled);
  std::vector<Engine::Collider2D*> Find() const;

  bool _cacheColliders = false;  // only those there were at first
  bool _includeInactive = false;
  std::vector<Ref<Engine::Collider2D>> _colliders;

  EDITOR(ColliderManager, Component, _cacheColliders, _includeInactive)
  BINDABLE(ColliderManager, Component, EnableAll, DisableAll)
};

}  // namespace UI
