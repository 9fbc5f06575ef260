#include "views/hosts/EcsEntity.h"

namespace ScenoComponents {

void EcsEntity::SetEntity(Entity entity) {
  _entity = entity;
  _worldDisposed.Dispose();
  if (entity.IsAlive())
    _worldDisposed = entity.GetWorld()->SubscribeWorldDisposed([this](auto&) { OnWorldDisposed(); });
}

void EcsEntity::OnWorldDisposed() {
  _entity = {};
  if (_autoDestroy) Destroy(GetObject());
}

}  // namespace ScenoComponents
