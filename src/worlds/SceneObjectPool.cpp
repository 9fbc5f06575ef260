#include "worlds/SceneObjectPool.h"

#include "data/SceneLinks.h"
#include "engine/Errors.h"
#include "worlds/WorldManager.h"

namespace Managers {

void SceneObjectPool::RegisterPool(const Engine::SceneObject& original,
                                   std::shared_ptr<Data::IScenoComponentPool> pool) {
  if (!_pools.emplace(&original, std::move(pool)).second)
    throw Engine::ArgumentError(fmt::format("There is a pool for {} already", original.name));
}

void SceneObjectPool::UnRegisterPool(const Engine::SceneObject& original) { _pools.erase(&original); }

std::shared_ptr<Data::IScenoComponentPool> SceneObjectPool::TryGetPool(const Engine::SceneObject& original) const {
  const auto found = _pools.find(&original);
  return found == _pools.end() ? nullptr : found->second;
}

Engine::SceneObject* PoolContainerAdapter::TryGetObject() {
  while (!_objects.empty()) {
    Engine::SceneObject* object = _objects.front().Get();
    _objects.pop_front();
    if (!object) continue;  // its scene was unloaded
    object->SetActive(true);
    return object;
  }
  return nullptr;
}

void PoolContainerAdapter::Pool(Engine::Ref<Engine::SceneObject> object) {
  if (!object) throw Engine::InvalidOperationError("Trying to pool NULL sceneobject. Maybe it was destroyed");
  if (auto* poolObject = object->TryGetComponent<Data::IPoolObject>()) poolObject->Reset();
  object->SetActive(false);
  object->SetParent(_container.Get(), false);
  _objects.push_back(object);
}

Engine::SceneObject& takeOrMake(Data::IScenoComponentPool& pool, const Engine::SceneObject& original) {
  Engine::SceneObject* pooled = pool.TryGetObject();
  return pooled ? *pooled : Instantiate(original, &pool.GetContainer());
}

Engine::SceneObject& show(Data::Entity entity, const Engine::SceneObject& original, glm::vec3 place) {
  const auto pool = WorldManager::Get<Data::ISceneObjectPool>(Global::Worlds::ROOT).TryGetPool(original);
  Engine::SceneObject& object = pool ? takeOrMake(*pool, original) : Instantiate(original, place);
  object.transform.SetPosition(place);
  auto& link = object.GetComponent<Data::IEcsEntity>();
  link.SetEntity(entity);
  link.SetAutoDestroy(!pool);
  if (pool) entity.Set<Data::IScenoComponentPool>(pool);
  entity.Set(Data::Components::ScenoComponent::Of(object));
  return object;
}

Data::Entity entityOf(const Engine::Component& component) {
  const auto* link = component.TryGetComponent<Data::IEcsEntity>();
  return link ? link->GetEntity() : Data::Entity();
}

}  // namespace Managers
