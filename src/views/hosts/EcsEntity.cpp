#include "views/hosts/EcsEntity.h"

namespace ScenoComponents {

void EcsEntity::SetEntity(Entity entity) {
  _entity = entity;
  if (!entity.IsAlive() || entity.WorldId == _worldId) return;
  _worldId = entity.WorldId;
  _worldDisposed = entity.GetWorld()->SubscribeWorldDisposed([this](auto&) { OnWorldDisposed(); });
}

void EcsEntity::OnWorldDisposed() {
  _worldId = 0;
  if (std::exchange(_entity, {}) && _autoDestroy) Destroy(GetObject());
}

}  // namespace ScenoComponents
