#include "views/hosts/DropAnimatorHost.h"

#include "data/EntityExtensions.h"
#include "engine/loop/Clock.h"
#include "engine/shape/Collider.h"

namespace ScenoComponents {

void DropAnimatorHost::Setup(IAnimationContainer& animations) {
  Bind();
  FindClips(animations, {"in", "idle", "out"}, 0);
  _mainEntity.Set<AnimationReady>();
  _mainEntity.Set(SceneRef<Engine::Collider>{&GetComponent<Engine::Collider>()});
  _mainEntity.Set<IDrop>(this);
}

void DropAnimatorHost::End() {
  _collector = GetOrDefault<Target>(_mainEntity).value;
  _start = GetTransform().GetPosition();
  _time = 0;
  Leave();
  if (_mainEntity.IsAlive()) _mainEntity.Set<DontSerialize>();  // a save must not bring back what was collected
}

void DropAnimatorHost::Update() {
  constexpr float FLIGHT = 0.2f;  // seconds
  const Engine::SceneObject* collector = _isDestroying ? TryGetSceneObject(_collector) : nullptr;
  if (!collector) return;
  _time += Engine::Clock::deltaTime();
  const float way = std::min(_time / FLIGHT, 1.f);
  GetTransform().SetPosition(glm::mix(_start, collector->transform.GetPosition(), way * way));
}

void DropAnimatorHost::Reset() {
  PassingAnimatorHost::Reset();
  _collector = {};
}

}  // namespace ScenoComponents
