#pragma once
// The view of a pickup. The collector finds the pickup by its collider.

#include "engine/shape/Collider.h"
#include "views/PassingAnimatorHost.h"

namespace ScenoComponents {

class DropAnimatorHost final : public PassingAnimatorHost, public IDrop {
 public:
  void Setup(IAnimationContainer& animations) override {
    Bind();
    FindClips(animations, {"in", "idle", "out"}, 0);
    _mainEntity.Set<AnimationReady>();
    _mainEntity.Set(SceneRef<Engine::Collider>{GetComponent<Engine::Collider>()});
    _mainEntity.Set<IDrop>(this);
  }
  void Begin() override { Appear(); }
  void End() override {
    Leave();
    if (_mainEntity.IsAlive()) _mainEntity.Set<DontSerialize>();  // collected is collected
  }

 private:
  EDITOR(DropAnimatorHost, PassingAnimatorHost)
};

}  // namespace ScenoComponents
