#pragma once
// The loaded scenes and look-ups across them. Scenes are loaded one beside the other; one of them is the active one,
// where new root objects go.

#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"
#include "engine/loop/Task.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Scene {
 public:
  explicit Scene(std::string_view sceneName) : name(sceneName) {}
  Scene(const Scene&) = delete;
  Scene& operator=(const Scene&) = delete;

  const std::string name;
  std::span<SceneObject* const> GetRoots() const { return _roots; }
  // Moves a root object, with all below it, to this scene.
  void Take(SceneObject& root);

 private:
  friend struct Lifecycle;
  friend class SceneObject;
  std::vector<SceneObject*> _roots;
};

// A scene on its way in.
struct SceneLoading {
  float progress = 0;           // stops at 0.9 until activation is allowed
  bool allowActivation = true;  // lets the objects wake
  Task<Scene*> finished;
};

namespace Scenes {

// There always is an active scene: an empty one named "" until another is made active.
Scene& active();
void setActive(Scene& scene);
Scene& add(std::string_view name);  // an empty one
// Adds the scene that content/Scenes/<name>.json describes. Its objects are awake when the call returns.
Scene& load(std::string_view name);
std::shared_ptr<SceneLoading> loadAsync(std::string name);
// Raises a ContentError unless the scene at that address could be loaded.
void check(std::string_view address);
std::span<Scene* const> loaded();
Scene* find(std::string_view name);
void unload(Scene& scene);

// Raised after all objects of a scene have woken.
extern Event<Scene&> Loaded;

SceneObject* findObject(std::string_view name);  // active ones only
SceneObject* findWithTag(std::string_view tag);  // active ones only

// The first component of a class or contract, in the order of scenes and objects.
template <class T>
T* findComponent(bool withInactive = false) {
  for (Scene* scene : loaded())
    for (SceneObject* root : scene->GetRoots())
      if (withInactive || root->IsActive())
        if (T* found = root->GetComponentInChildren<T>(withInactive)) return found;
  return nullptr;
}
template <class T>
std::vector<T*> findComponents(bool withInactive = false) {
  std::vector<T*> found;
  for (Scene* scene : loaded())
    for (SceneObject* root : scene->GetRoots())
      for (T* match : root->GetComponentsInChildren<T>(withInactive)) found.push_back(match);
  return found;
}

}  // namespace Scenes
}  // namespace Engine
