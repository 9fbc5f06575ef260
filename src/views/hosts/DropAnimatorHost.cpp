#include "views/hosts/DropAnimatorHost.h"

#include "engine/shape/Collider.h"

namespace ScenoComponents {

void DropAnimatorHost::Setup(IAnimationContainer& animations) {
  Bind();
  FindClips(animations, {"in", "idle", "out"}, 0);
  _mainEntity.Set<AnimationReady>();
  _mainEntity.Set(SceneRef<Engine::Collider>{GetComponent<Engine::Collider>()});
  _mainEntity.Set<IDrop>(this);
}

void DropAnimatorHost::End() {
  Leave();
  if (_mainEntity.IsAlive()) _mainEntity.Set<DontSerialize>();  // collected is collected
}

}  // namespace ScenoComponents
