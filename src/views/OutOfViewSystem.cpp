#include "views/OutOfViewSystem.h"

namespace Systems {

void OutOfViewSystem::Init() {
  ACameraWindowSystem::Init();
  MarkMembers<OutOfView>();
}

void OutOfViewSystem::OnRemoved(Entity entity) {
  if (entity.IsAlive() && entity.IsEnabled<IRenderable>()) ACameraWindowSystem::OnRemoved(entity);
}

}  // namespace Systems
