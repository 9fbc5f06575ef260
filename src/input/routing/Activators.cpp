#include "input/routing/Activators.h"

namespace InputRouting {

void ScenoToContextActivator::OnEnable() {
  Engine::Routine::Start(
      this,
      [this]() -> Engine::Routine {
        co_await Engine::Wait::frame();
        Activate();
      },
      Engine::Segment::RealTime);
}

void ScenoToContextActivator::Activate() {
  UIContext* context = GetUIContext();
  SceneObject* target = context ? FindTarget() : nullptr;
  if (!target) return;
  if (!_activateContext || context->IsContextActive()) {
    context->SetCurrent(target);
  } else {
    PublishUp(BecomeActiveData{target});
  }
}

SceneObject* ScenoToContextActivator::FindTarget() const {
  switch (_mode) {
    case ActivateMode::ContextCurrent:
      return GetUIContext()->IsContextActive() ? nullptr : GetUIContext()->GetCurrent();
    case ActivateMode::ThisContainer:
      return IsActive() && IsContextActive() ? nullptr : &GetObject();
    case ActivateMode::FirstActiveChild:
      for (SceneObject* child : GetObject().GetChildren())
        if (child->IsActive()) return child;
  }
  return nullptr;
}

}  // namespace InputRouting
