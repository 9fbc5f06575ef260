#include "engine/scene/Scene.h"

#include "engine/Errors.h"
#include "engine/scene/Lifecycle.h"

namespace Engine {
namespace {

struct All {
  std::vector<Scene*> scenes;
  Scene* active = nullptr;
};

All& all() {
  static All& scenes = *new All;
  return scenes;
}

SceneObject* findActive(std::span<SceneObject* const> among, bool (*matches)(const SceneObject&, std::string_view),
                        std::string_view text) {
  for (SceneObject* object : among) {
    if (!object->IsActive()) continue;
    if (matches(*object, text)) return object;
    if (SceneObject* found = findActive(object->GetChildren(), matches, text)) return found;
  }
  return nullptr;
}

SceneObject* findActive(bool (*matches)(const SceneObject&, std::string_view), std::string_view text) {
  for (Scene* scene : all().scenes)
    if (SceneObject* found = findActive(scene->GetRoots(), matches, text)) return found;
  return nullptr;
}

}  // namespace

Event<Scene&> Scenes::Loaded;

void Scene::Take(SceneObject& root) {
  if (root.GetParent()) throw ArgumentError(fmt::format("\"{}\" is no root object", root.name));
  if (root.GetScene() == this) return;
  std::erase(root.GetScene()->_roots, &root);
  _roots.push_back(&root);
  Lifecycle::SetScene(root, this);
}

Scene& Scenes::active() { return all().active ? *all().active : add(""); }
void Scenes::setActive(Scene& scene) { all().active = &scene; }

Scene& Scenes::add(std::string_view name) {
  auto* scene = new Scene(name);
  all().scenes.push_back(scene);
  if (!all().active) all().active = scene;
  return *scene;
}

std::span<Scene* const> Scenes::loaded() { return all().scenes; }

Scene* Scenes::find(std::string_view name) {
  for (Scene* scene : all().scenes)
    if (scene->name == name) return scene;
  return nullptr;
}

void Scenes::unload(Scene& scene) {
  Lifecycle::Destroy(scene);
  std::erase(all().scenes, &scene);
  if (all().active == &scene) all().active = all().scenes.empty() ? nullptr : all().scenes.front();
}

SceneObject* Scenes::findObject(std::string_view name) {
  return findActive([](const SceneObject& object, std::string_view text) { return object.name == text; }, name);
}

SceneObject* Scenes::findWithTag(std::string_view tag) {
  return findActive([](const SceneObject& object, std::string_view text) { return object.tag == text; }, tag);
}

}  // namespace Engine
