#include "tutorial/Decorations.h"

#include "core/EnumUtils.h"
#include "core/LayoutExtensions.h"
#include "engine/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/Needs.h"
#include "tutorial/TutorialStep.h"
#include "ui/kit/AControl.h"

namespace Tutorials {

namespace {

constexpr glm::vec3 OFF_SCREEN(-100000, 0, 0);

float scaleOf(const Engine::Component& component) {
  return Engine::Canvas::RootOf(component.GetObject())->GetScaleFactor();
}

Area areaOf(const Engine::Rect& rect) {
  const auto corners = rect.GetCorners();
  return {glm::vec2(corners[0]), glm::vec2(corners[2])};
}

struct Pointing {
  const char* clip;
  glm::vec2 way;
};

Pointing pointingTo(RelativePosition direction) {
  switch (direction) {
    case RelativePosition::Top:
      return {"arrow-up", {0, 1}};
    case RelativePosition::Left:
      return {"arrow-left", {-1, 0}};
    case RelativePosition::Right:
      return {"arrow-right", {1, 0}};
    default:
      return {"arrow-down", {0, -1}};
  }
}

}  // namespace

void ATargetable::CheckTarget() const {
  if (HasTarget() && !FindPanel())
    Engine::Log::error("The step \"{}\" points at \"{}\", which isn't there", GetObject().name, _target);
}

const Engine::SceneObject* ATargetable::FindPanel() const {
  const Engine::SceneObject* from = GetObject().GetComponentInParent<TutorialStep>()->GetScreenObject();
  return from && HasTarget() ? from->TryFind(_target) : nullptr;
}

const Engine::SceneObject* ATargetable::FindTarget() const {
  const Engine::SceneObject* target = FindPanel();
  if (!target) return nullptr;
  if (_childIndex >= 0) {
    const auto children = Core::GetActiveChildren(*target);
    const auto index = static_cast<size_t>(_childIndex);
    return index < children.size() ? children[index] : nullptr;
  }
  const auto* block = target->TryGetComponent<UI::ISelectableBlock>();
  return block && block->GetActiveSelectable() ? &block->GetActiveSelectable()->GetObject() : target;
}

std::optional<Area> ATargetable::FindArea() const {
  const Engine::SceneObject* target = FindTarget();
  const Engine::Rect* rect = Engine::Rect::Of(target);
  if (!rect || !target->IsActiveInHierarchy()) return std::nullopt;
  Area area = areaOf(*rect);
  const auto children = _isAroundChildren ? Core::GetActiveChildren(*target) : Core::SceneObjects();
  for (size_t i = 0; i < children.size(); ++i) {
    const Area child = areaOf(*Engine::Rect::Of(children[i]));
    area = i == 0 ? child : Area{glm::min(area.low, child.low), glm::max(area.high, child.high)};
  }
  const glm::vec4 margin = _margin * scaleOf(*this);
  return Area{area.low - glm::vec2(margin), area.high + glm::vec2(margin.z, margin.w)};
}

static const Engine::Needs::Of<TutorialArrow> needsOfTutorialArrow([](const Engine::Needs& needs) {
  needs.Beside<UI::ImageClips>();
});

void TutorialArrow::OnEnable() { GetComponent<UI::ImageClips>().Play(pointingTo(_direction).clip); }

void TutorialArrow::LateUpdate() {
  const std::optional<Area> area = FindArea();
  if (!area) return GetTransform().SetPosition(OFF_SCREEN);
  const glm::vec2 way = pointingTo(_direction).way;
  const glm::vec2 own = Engine::Rect::Of(&GetObject())->GetSize() * scaleOf(*this);
  GetTransform().SetPosition(glm::vec3(area->GetMiddle() - way * (area->GetSize() + own) / 2.f, 0));
}

static const Engine::Needs::Of<TutorialFrame> needsOfTutorialFrame([](const Engine::Needs& needs) {
  needs.Beside<UI::ImageClips>();
});

void TutorialFrame::OnEnable() { GetComponent<UI::ImageClips>().Play(Core::ToLowerCaseString(_frame)); }

void TutorialFrame::LateUpdate() {
  const std::optional<Area> area = FindArea();
  if (!area) return GetTransform().SetPosition(OFF_SCREEN);
  GetTransform().SetPosition(glm::vec3(area->GetMiddle(), 0));
  Engine::Rect::Of(&GetObject())->SetSize(area->GetSize() / scaleOf(*this));
}

}  // namespace Tutorials
