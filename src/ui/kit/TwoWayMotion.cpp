#include "ui/kit/TwoWayMotion.h"

namespace UI {

using Engine::Rect;
using Engine::Tween;

// --- There and back

void TwoWayMotion::Go(bool out) {
  const auto end = [this] {
    const bool isOut = _phase == GoingOut;
    _tween.Kill();
    _phase = isOut ? Out : Back;
    End(isOut);
  };
  _phase = out ? GoingOut : GoingBack;
  _tween = Begin(out).SetUnscaled().OnComplete(end).OnRewind(end);
}

void TwoWayMotion::Turn() {
  switch (_phase) {
    case Back:
      return Go(true);
    case Out:
      return Go(false);
    default:
      _phase = _phase == GoingOut ? GoingBack : GoingOut;
      _tween.Reverse();
  }
}

void TwoWayMotion::GoOut() {
  if (_phase == Back || _phase == GoingBack) Turn();
}

void TwoWayMotion::GoBack() {
  if (_phase == Out || _phase == GoingOut) Turn();
}

// --- Growing

void ADynamicResizer::Awake() {
  AContextableComponent::Awake();
  _rect = &Rect::Ensure(GetObject());
  _originalSize = _rect->GetSize();
}

glm::vec2 ADynamicResizer::GetTargetSize() const {
  glm::vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  bool hasContents = false;
  for (const Engine::SceneObject* child : GetObject().GetChildren()) {
    const Rect* rect = child->IsActive() ? Rect::Of(child) : nullptr;
    if (!rect) continue;
    low = min(low, rect->GetLowerOffset());
    high = max(high, rect->GetUpperOffset());
    hasContents = true;
  }
  const glm::vec2 contents = hasContents ? high - low : glm::vec2(0);
  return {_resizeWidth > 0 ? _resizeWidth : contents.x, _resizeHeight > 0 ? _resizeHeight : contents.y};
}

Tween ADynamicResizer::ResizeTo(glm::vec2 size, float seconds) {
  return Tween::To<glm::vec2>(
      this, [rect = _rect] { return rect->GetSize(); }, [rect = _rect](glm::vec2 value) { rect->SetSize(value); }, size,
      seconds);
}

Tween ADynamicResizer::Begin(bool out) {
  _inStateTween.Complete();
  (out ? _startResizing : _startReverting)();
  return ResizeTo(out ? GetTargetSize() : GetInitialSize(), _resizeTime);
}

void ADynamicResizer::End(bool out) { (out ? _resized : _reverted)(); }

void ADynamicResizer::InStateResize() {
  if (_phase == GoingOut || _phase == GoingBack) return;
  _inStateTween.Kill();
  _inStateTween = ResizeTo(_phase == Out ? GetTargetSize() : GetInitialSize(), _resizeTime / 2).SetUnscaled();
}

bool ADynamicResizer::On(LocalizationData&) {
  if (_phase == GoingOut) _tween.ChangeEnd(GetTargetSize());
  if (_phase == Out) _rect->SetSize(GetTargetSize());
  return false;
}

// --- Sliding

void PositionShifter::Awake() { _originalPosition = GetTransform().GetLocalPosition(); }

glm::vec3 PositionShifter::GetShift() const {
  const bool hasShift = _shiftSize != glm::vec3(0);
  if (!_multBySize && hasShift) return _shiftSize;
  const Rect* rect = Rect::Of(&GetObject());
  if (!rect) throw Engine::ArgumentError("Can't calculate shift size for zero-input (Parameter 'shiftSize')");
  const glm::vec3 size(rect->GetSize(), 0);
  return hasShift ? size * _shiftSize : size;
}

Tween PositionShifter::Begin(bool out) {
  const glm::vec3 end = _originalPosition + (out ? GetShift() : glm::vec3(0));
  (out ? _startShiftingOut : _startShiftingIn)();
  Engine::Transform& transform = GetTransform();
  return Tween::To<glm::vec3>(
      this, [&transform] { return transform.GetLocalPosition(); },
      [&transform](const glm::vec3& position) { transform.SetLocalPosition(position); }, end, _resizeTime);
}

void PositionShifter::End(bool out) { (out ? _shiftedOut : _shiftedIn)(); }

}  // namespace UI
