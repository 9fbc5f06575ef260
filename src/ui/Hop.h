#pragma once
// The small movement with which things of the interface answer: larger at once, and back.

#include "engine/loop/Tween.h"
#include "engine/scene/SceneObject.h"

namespace UI {

inline void hop(Engine::SceneObject& object, float scale = 1.25f, float delay = 0) {
  constexpr float SECONDS = 0.18f;
  const Engine::Ref<Engine::SceneObject> hopping = &object;
  const auto grow = [hopping](float size) { hopping->transform.SetLocalScale(glm::vec3(size)); };
  if (delay <= 0) grow(scale);
  Engine::Tween::Sequence(hopping)
      .AppendInterval(delay)
      .Append(Engine::Tween::Value<float>(hopping, scale, 1, SECONDS, grow).SetEase(Engine::Ease::OutCubic))
      .SetUnscaled();
}

}  // namespace UI
