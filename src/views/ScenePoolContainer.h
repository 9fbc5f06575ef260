#pragma once
// Keeps used copies of a template for those who will need one again: projectiles and effects come by the hundred. Its
// own object holds them while they wait.

#include "engine/scene/SceneObject.h"

namespace ScenoComponents {

class ScenePoolContainer final : public Engine::Component {
 public:
  void Awake() override;
  void OnDestroy() override;

 private:
  Engine::Ref<const Engine::SceneObject> _template;
  int _warmupSize = 0;  // copies to begin with

  EDITOR(ScenePoolContainer, Component, _template, _warmupSize)
};

}  // namespace ScenoComponents
