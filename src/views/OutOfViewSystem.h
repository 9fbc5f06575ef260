#pragma once
// Draws nothing of units and things outside the camera's window.

#include "data/Projectiles.h"
#include "movement/WindowSystem.h"

namespace Systems {

class OutOfViewSystem final : public ACameraWindowSystem {
 public:
  using Query = Filters<ACameraWindowSystem::Query, With<AnimationReady, Position, ScenoComponent, IRenderable>,
                        Without<PlayerComponent, Ray>>;
  using ACameraWindowSystem::ACameraWindowSystem;
  void Init() override;

 protected:
  void OnLeft(Entity entity) override { entity.Get<IRenderable>().SetRenderersEnabled(false); }
  void OnEntered(Entity entity) override { entity.Get<IRenderable>().SetRenderersEnabled(true); }
  void OnRemoved(Entity entity) override;
};

}  // namespace Systems
