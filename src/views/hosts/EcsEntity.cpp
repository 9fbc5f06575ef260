#include "views/hosts/EcsEntity.h"

namespace ScenoComponents {

void EcsEntity::SetEntity(Entity entity) {
  _entity = entity;
  if (!entity.IsAlive() || entity.WorldId == _watchedWorld) return;  // pooled objects mostly stay in their world
  _watchedWorld = entity.WorldId;
  _worldDisposed = entity.GetWorld()->SubscribeWorldDisposed([this](auto&) { OnWorldDisposed(); });
}

void EcsEntity::OnWorldDisposed() {
  _watchedWorld = 0;
  const bool isShowing = static_cast<bool>(std::exchange(_entity, {}));
  if (_autoDestroy && isShowing) Destroy(GetObject());
}

}  // namespace ScenoComponents
