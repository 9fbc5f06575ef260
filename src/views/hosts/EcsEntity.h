#pragma once
// Ties a scene object to the entity it shows. The object goes with the entity's world, unless it belongs to a pool;
// before that its view decides, for some outlive what they show.

#include "data/Contracts.h"

namespace ScenoComponents {

using namespace Data;

class EcsEntity final : public Engine::Component, public IEcsEntity {
 public:
  bool IsAutoDestroy() const override { return _autoDestroy; }
  void SetAutoDestroy(bool autoDestroy) override { _autoDestroy = autoDestroy; }
  Entity GetEntity() const override { return _entity; }
  void SetEntity(Entity entity) override;

 private:
  void OnWorldDisposed();

  Entity _entity;
  bool _autoDestroy = true;
  int16_t _watchedWorld = 0;
  Engine::Subscription _worldDisposed;

  EDITOR(EcsEntity, Component)
};

}  // namespace ScenoComponents
