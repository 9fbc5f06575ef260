#include "engine/scene/Scene.h"

#include "engine/Errors.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/ObjectReader.h"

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

// The objects of a scene file, below one that is not used.
struct SceneFile final : Asset {
  static constexpr std::array extensions{".json"};
  static std::shared_ptr<SceneFile> Read(const AssetFile& file) {
    auto read = std::make_shared<SceneFile>();
    read->json = readJson(file);
    read->file = file.GetName();
    return read;
  }
  Lifecycle::Original Build() const {
    try {
      return Create();
    } catch (const ContentError&) {
      Assets::forget<SceneFile>(address);
      throw;
    }
  }
  Json json;
  std::string file;

 private:
  Lifecycle::Original Create() const {
    ObjectReader reader(file, json);
    Lifecycle::Original contents(&reader.Create(name));
    if (!contents->GetComponents().empty()) throw ContentError(fmt::format("{}: a scene has no components", file));
    reader.Fill();
    return contents;
  }
};

Scene& open(std::string_view name, Lifecycle::Original contents) {
  Scene& scene = Scenes::add(name);
  Lifecycle::Open(scene, std::move(contents));
  Scenes::Loaded(scene);
  return scene;
}

Task<Scene*> loadInto(std::shared_ptr<SceneLoading> loading, std::string name) {
  const auto file = co_await Assets::loadAsync<SceneFile>("Scenes/" + name);
  Lifecycle::Original contents = file->Build();
  loading->progress = 0.9f;
  const SceneLoading* const waiting = loading.get();
  co_await Wait::until([waiting] { return waiting->allowActivation; });
  Scene& scene = open(name, std::move(contents));
  loading->progress = 1;
  co_return &scene;
}

}  // namespace

Event<Scene&> Scenes::Loaded;

Scene& Scenes::load(std::string_view name) {
  return open(name, Assets::load<SceneFile>(fmt::format("Scenes/{}", name))->Build());
}

void Scenes::check(std::string_view address) { Assets::load<SceneFile>(address)->Build(); }

std::shared_ptr<SceneLoading> Scenes::loadAsync(std::string name) {
  auto loading = std::make_shared<SceneLoading>();
  loading->finished = loadInto(loading, std::move(name));
  return loading;
}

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
