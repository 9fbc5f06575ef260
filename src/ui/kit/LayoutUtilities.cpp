#include "ui/kit/LayoutUtilities.h"

#include "engine/canvas/Graphic.h"

namespace UI {

void ContentSizeEqualizer::Awake() {
  if (!_layoutGroup) _layoutGroup = TryGetComponent<Engine::LinearLayout>();
  if (_layoutGroup) _layoutGroup->SetSizes(_layoutGroup->IsRow() ? 0 : 1, Engine::ChildSizes::Equal);
}

// --- Colliders

void ResizingCollider::Start() {
  Keep(Rect::Ensure(GetObject()).Resized.Subscribe([this] { Fit(); }));
  Fit();
}

void ResizingCollider::SetBonusSize(glm::vec2 bonusSize) {
  _bonusSize = bonusSize;
  Fit();
}

void ResizingCollider::Fit() {
  glm::vec4 padding(0);  // left, bottom, right, top
  for (const Engine::Graphic* graphic : GetObject().GetComponents<Engine::Graphic>())
    if (graphic->IsEnabled() && graphic->raycastTarget) padding += graphic->raycastPadding;
  const Rect& rect = Rect::Ensure(GetObject());
  const glm::vec2 size = rect.GetSize(), low(padding.x, padding.y), high(padding.z, padding.w);
  auto* collider = TryGetComponent<Engine::BoxCollider2D>();
  if (!collider) collider = &GetObject().AddComponent<Engine::BoxCollider2D>();
  collider->SetSize(size + _bonusSize - low - high);
  collider->SetOffset(_bonusOffset + (low - high) / 2.f - size * (rect.GetPivot() - 0.5f));
}

void ColliderManager::Awake() {
  if (!_cacheColliders) return;
  for (Engine::Collider2D* collider : Find()) _colliders.emplace_back(collider);
}

std::vector<Engine::Collider2D*> ColliderManager::Find() const {
  return GetObject().GetComponentsInChildren<Engine::Collider2D>(_includeInactive);
}

void ColliderManager::SetAll(bool enabled) {
  const auto set = [enabled](const auto& colliders) {
    for (const auto& collider : colliders)
      if (collider) collider->SetEnabled(enabled);
  };
  if (_cacheColliders) return set(_colliders);
  set(Find());
}

// --- Rectangles that follow others

void BaseRectStretcher::OnEnable() {
  _settled = Engine::Layout::Settled.Subscribe([this] { Stretch(); });
  Stretch();
}

void RectStretcher::Stretch() {
  if (!_parent) return;
  Rect& rect = Rect::Ensure(GetObject());
  const glm::vec2 middle = _parent->GetMiddle();
  const bool isThere = rect.GetSize() == _parent->GetSize() && glm::vec2(GetTransform().GetPosition()) == middle;
  if (isThere) return;
  rect.SetPivot(glm::vec2(0.5f));
  rect.SetAnchors(glm::vec2(0.5f), glm::vec2(0.5f));
  rect.SetSize(_parent->GetSize());
  GetTransform().SetPosition({middle, GetTransform().GetPosition().z});
}

void RectSidesStretcher::Stretch() {
  if (!_target) return;
  const float missing = std::max(_target->GetSize().x - Rect::Ensure(GetObject()).GetSize().x, 0.f);
  for (const Ref<Rect>& side : {_left, _right})
    if (side && side->GetSize().x != missing) side->SetWidth(missing);
}

}  // namespace UI
