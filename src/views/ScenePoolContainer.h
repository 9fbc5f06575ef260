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

// Brings the pools that stand in a file of content/Pools, so that several scenes can share them.
class PoolLoader final : public Engine::Component {
 public:
  void Awake() override;

 private:
  std::string _key;  // the file's name

  EDITOR(PoolLoader, Component, _key)
};

}  // namespace ScenoComponents
