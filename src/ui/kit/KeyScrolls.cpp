#include "ui/kit/KeyScrolls.h"

#include "core/LayoutExtensions.h"

namespace UI {

using Engine::Routine;
using Engine::ScrollView;
using Engine::Segment;
using Engine::Wait;

namespace {

constexpr float SCROLL_SPEED = 150;  // units a second
constexpr float GLIDE_SECONDS = 1;

float lengthOf(const Rect& rect, int axis) { return rect.GetSize()[axis]; }

}  // namespace

float getScroll(const ScrollView& view, const Rect& content, int axis) {
  const Rect& viewport = *view.GetViewport();
  const glm::vec4 area = viewport.GetArea();
  const glm::vec3 upperLeft = viewport.GetTransform().ToLocal(content.GetCorners()[1]);
  return axis == 0 ? area.x - upperLeft.x : upperLeft.y - (area.y + area.w);
}

void setScroll(const ScrollView& view, Rect& content, int axis, float distance) {
  const float way = distance - getScroll(view, content, axis);
  content.SetAnchoredPosition(content.GetAnchoredPosition() + (axis == 0 ? glm::vec2(-way, 0) : glm::vec2(0, way)));
}

// --- What all have in common

void BaseKeyScroll::Setup() {
  if (!_scrollRect) _scrollRect = GetObject().GetComponentInParent<ScrollView>();
  if (!_scrollRect)
    throw Engine::InvalidOperationError(fmt::format("\"{}\" has no scroll view", GetObject().GetPath()));
  _axis = _scrollRect->IsVertical() ? 1 : 0;
  _scrollValue = 0;
  _scrolled = _scrollRect->valueChanged.Subscribe([this](glm::vec2 position) {
    _scrollValue = _axis == 0 ? position.x : 1 - position.y;
    ScrollValueChanged(_scrollValue);
  });
  CalculateSizes();
}

void BaseKeyScroll::CalculateSizes() {
  if (!_contentRect) _contentRect = _scrollRect->GetContent();
  _viewportSize = lengthOf(*_scrollRect->GetViewport(), _axis);
  _contentSize = lengthOf(*_contentRect, _axis);
}

// --- By held keys

float DiscreteKeyScroll::GetTarget(float normalizedValue) const {
  const float most = _contentSize - _viewportSize;
  if (_contentSize <= 0) return std::min(0.f, most);
  const float target = glm::clamp(normalizedValue, 0.f, 1.f) * _contentSize - _viewportSize / 2;
  return target < 0 ? 0 : std::min(target, most);
}

float DiscreteKeyScroll::GetClampedNormalizedValue(float normalizedValue) const {
  const float most = _contentSize - _viewportSize;
  return most == 0 ? 0 : glm::clamp(GetTarget(normalizedValue) / most, 0.f, 1.f);
}

void DiscreteKeyScroll::ScrollTo(float normalizedValue, bool animate) {
  const float target = GetTarget(normalizedValue);
  const auto set = [this](float distance) { setScroll(*_scrollRect, *_contentRect, _axis, distance); };
  if (!animate) return set(target);
  const float now = getScroll(*_scrollRect, *_contentRect, _axis);
  const bool isOnItsWay = _tweener.IsPlaying() && target == _targetTweenPosition;
  if (isOnItsWay || std::nearbyint(now) == std::nearbyint(target)) return;
  _targetTweenPosition = target;
  _tweener.Kill();
  _tweener =
      Engine::Tween::Value<float>(this, now, target, GLIDE_SECONDS, set).SetEase(Engine::Ease::OutCubic).SetUnscaled();
}

bool DiscreteKeyScroll::On(InputData& input) {
  const auto command = static_cast<InteractionCommands>(input.actionId);
  if (command != _forwardCommand && command != _backCommand) return false;
  if (input.state == InputData::Released) {
    _handle.Stop();
  } else {
    ScrollBy(command == _forwardCommand ? -SCROLL_SPEED : SCROLL_SPEED);
  }
  return true;
}

bool DiscreteKeyScroll::On(ResetStateData&) {
  _handle.Stop();
  return false;
}

void DiscreteKeyScroll::ScrollBy(float speed) {
  _tweener.Kill();
  const auto scroll = [this, way = _axis == 0 ? glm::vec2(speed, 0) : glm::vec2(0, speed)]() -> Routine {
    while (true) {
      co_await Wait::frame();
      _contentRect->SetAnchoredPosition(_contentRect->GetAnchoredPosition() + way * Routine::DeltaTime());
    }
  };
  _handle.StartUnlessRunning(this, scroll, Segment::RealTime);
}

bool DiscreteKeyScroll::OnBecameInactive() {
  _handle.Stop();
  _tweener.Kill();
  return false;
}

void DiscreteKeyScroll::OnDisable() {
  _handle.Stop();
  _tweener.Complete();
}

// --- By elements

void ElementKeyScroll::Setup(int elementCount, float elementSize, float spacing, const Padding& padding) {
  _contentRect = Rect::Of(&GetItemsContainer());
  BaseKeyScroll::Setup();
  _elementCount = elementCount;
  _elementSize = elementSize;
  _spacing = spacing;
  if (padding) _startPadding = IsHorizontal() ? padding->x : padding->w;
  if (padding) _endPadding = IsHorizontal() ? padding->z : padding->y;
  const auto count = static_cast<float>(elementCount);
  _contentSize = _startPadding + elementSize * count + spacing * (count - 1) + _endPadding;
}

const SceneObject& ElementKeyScroll::GetItemsContainer() const {
  return _itemsContainer ? *_itemsContainer : GetObject();
}

float ElementKeyScroll::LengthOf(int index) const {
  return _elementsSizes.empty() ? _elementSize : _elementsSizes[static_cast<size_t>(index)];
}

void ElementKeyScroll::Select(int index) {
  if (index < 0 || index >= _elementCount) return;
  _currentIndex = index;
  float start = _startPadding + _spacing * static_cast<float>(index - 1);  // of the gap before it
  for (int i = 0; i < index; ++i) start += LengthOf(i);
  float most = start, least = start + LengthOf(index) + 2 * _spacing - _viewportSize;
  if (index == _elementCount - 1) most = _contentSize, least = _contentSize - _viewportSize;
  if (index == 0) most = 0, least = -_viewportSize;
  const float now = getScroll(*_scrollRect, *_contentRect, _axis);
  if (now > most) {
    setScroll(*_scrollRect, *_contentRect, _axis, most);
  } else if (now < least) {
    setScroll(*_scrollRect, *_contentRect, _axis, least);
  }
}

std::optional<int> ElementKeyScroll::FindIndex(const SceneObject& item) const {
  const SceneObject* element = &item;
  while (element && element->GetParent() != &GetItemsContainer()) element = element->GetParent();
  const auto elements = Core::GetActiveChildren(GetItemsContainer());
  const auto found = std::ranges::find(elements, element);
  return found == elements.end() ? std::nullopt : std::optional(static_cast<int>(found - elements.begin()));
}

bool ElementKeyScroll::On(BecomeActiveData& selection) {
  if (!selection.applicant || !selection.applicant->IsInside(GetItemsContainer())) return false;
  const auto index = FindIndex(*selection.applicant);
  if (!index) return false;
  // An element that the player points at is in sight already.
  if (GetUIContext() && GetUIContext()->HasPointer()) {
    _currentIndex = *index;
  } else {
    Select(*index);
  }
  return false;
}

void LinearKeyScroll::Start() {
  const SceneObject& list = GetItemsContainer();
  const auto* layout = list.TryGetComponent<Engine::LinearLayout>();
  const auto elements = Core::GetActiveChildren(list);
  if (IsSetUp() || !layout || elements.empty()) return;
  Engine::Layout::rebuild(list);
  const float size = lengthOf(*Rect::Of(elements.front()), layout->IsRow() ? 0 : 1);
  Setup(static_cast<int>(elements.size()), size, layout->GetSpacing(), layout->GetPadding());
}

void GridKeyScroll::Start() {
  const auto* grid = GetItemsContainer().TryGetComponent<Engine::GridLayout>();
  const auto elements = Core::GetActiveChildren(GetItemsContainer());
  if (!IsSetUp() && grid && !elements.empty()) Setup(static_cast<int>(elements.size()), *grid);
}

void GridKeyScroll::Setup(int elementCount, int elementsInLineCount, float elementSize, float spacing,
                          const Padding& padding) {
  _elementsInLineCount = std::max(elementsInLineCount, 1);
  const int lines = (elementCount + _elementsInLineCount - 1) / _elementsInLineCount;
  ElementKeyScroll::Setup(lines, elementSize, spacing, padding);
}

void GridKeyScroll::Setup(int elementCount, const Engine::GridLayout& grid) {
  const auto* view = _scrollRect ? _scrollRect.Get() : GetObject().GetComponentInParent<ScrollView>();
  const int axis = view && view->IsVertical() ? 1 : 0;
  Setup(elementCount, grid.GetConstraintCount(), grid.GetCellSize()[axis], grid.GetSpacing()[axis], grid.GetPadding());
}

void GroupedElementKeyScroll::Setup(int elementCount, float elementSize, Groups groupedElements, float spacing,
                                    const Padding& padding) {
  _groupedElements = std::move(groupedElements);
  ElementKeyScroll::Setup(elementCount, elementSize, spacing, padding);
}

std::optional<int> GroupedElementKeyScroll::FindIndex(const SceneObject& item) const {
  for (size_t i = 0; i < _groupedElements.size(); ++i)
    if (std::ranges::any_of(_groupedElements[i], [&](const auto& element) { return element.Get() == &item; }))
      return static_cast<int>(i);
  return std::nullopt;
}

// --- By itself

void ScrollController::Awake() {
  AContextableComponent::Awake();
  _scroll = &GetComponent<ScrollView>();
}

void ScrollController::TakeContext() {
  if (!IsContextActive() && _activateContext && GetUIContext()) GetUIContext()->SetCurrent(&GetObject(), true);
}

void ScrollController::Interact() {
  TakeContext();
  _scrollRoutine.Stop();
}

bool ScrollController::On(InputData& input) {
  if ((!IsContextActive() && !_activateContext) || !IsActive() || !GetObject().IsActiveInHierarchy()) return false;
  using Commands = InteractionCommands;
  const auto command = static_cast<Commands>(input.actionId);
  // By axis.
  constexpr std::array back{std::array{Commands::InteractLeft, Commands::InteractLeft2},
                            std::array{Commands::InteractUp, Commands::InteractUp2}};
  constexpr std::array forward{std::array{Commands::InteractRight, Commands::InteractRight2},
                               std::array{Commands::InteractDown, Commands::InteractDown2}};
  const auto isOneOf = [command](const auto& some) { return std::ranges::find(some, command) != some.end(); };
  const size_t axis = _scroll->IsVertical();
  const bool isBack = isOneOf(back[axis]), isForward = isOneOf(forward[axis]);
  if (!isBack && !isForward && command != Commands::Interact) return false;
  if (input.state == InputData::Released) {
    Go(_autoSpeed, _autoScrollDelay);
  } else if (command == Commands::Interact) {
    Interact();
  } else {
    TakeContext();
    Go(isBack ? -_scrollSpeed : _scrollSpeed, 0);
  }
  return false;
}

bool ScrollController::On(ResetStateData&) {
  _scrollRoutine.Stop();
  if (IsContextActive() && IsActive()) StartAutoScroll();
  return false;
}

bool ScrollController::On(SourceChangedData&) {
  if (IsContextActive() && IsActive()) StartAutoScroll();
  return false;
}

void ScrollController::OnEnterContext() {
  if (IsActive()) StartAutoScroll();
}

bool ScrollController::OnBecameActive() {
  StartAutoScroll();
  return false;
}

bool ScrollController::OnBecameInactive() {
  _scrollRoutine.Stop();
  return false;
}

// Takes the press, to hear of its end.
bool ScrollController::OnPointerDown(const Engine::PointerEvent&) {
  Interact();
  return true;
}

void ScrollController::StartAutoScroll() {
  if (_autoSpeed > 0) Go(_autoSpeed, _autoScrollDelay);
}

void ScrollController::Go(float speed, float delay) {
  _scrollRoutine.Restart(
      this, [this, speed, delay] { return Scroll(speed, delay); }, Segment::RealTime);
}

Routine ScrollController::Scroll(float speed, float delay) {
  if (delay > 0) co_await Wait::seconds(delay);
  const int axis = _scroll->IsVertical() ? 1 : 0;
  float position = 0;
  do {
    co_await Wait::frame();
    Rect* content = _scroll->GetContent();
    if (!content) co_return;
    setScroll(*_scroll, *content, axis, getScroll(*_scroll, *content, axis) + speed * Routine::DeltaTime());
    position = _scroll->GetNormalizedPosition()[axis];
  } while (position > 0 && position < 1);
}

}  // namespace UI
