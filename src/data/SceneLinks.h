#pragma once
// What ties an entity to the scene object that shows it. Never saved: restoring a run makes new objects.

#include "data/Visuals.h"

namespace Data::Components {

struct ScenoComponent {
  ECS(2048, 4096)
  Engine::Ref<Engine::SceneObject> object;
  Engine::Ref<IAnimatorView> animator;
  // In place of an object, while a save is being read: the class of its animator and whether it faced left.
  std::string savedView;
  bool savedFlip = false;

  static ScenoComponent Of(Engine::SceneObject& object) { return {&object, object.TryGetComponent<IAnimatorView>()}; }
};

// One component of the entity's scene object, by class or contract.
template <class T>
struct SceneRef {
  ECS(512, 4096)
  SAVED(Never)
  Engine::Ref<T> component;
};

}  // namespace Data::Components
