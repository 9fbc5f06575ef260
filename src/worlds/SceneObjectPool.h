#pragma once
// Pools of scene objects by the template they are made from. Pools never make objects: whoever finds one empty
// instantiates the template under the pool's container.

#include <deque>
#include <memory_resource>

#include "data/Contracts.h"

namespace Managers {

class SceneObjectPool final : public Data::ISceneObjectPool {
 public:
  void RegisterPool(const Engine::SceneObject& original, std::shared_ptr<Data::IScenoComponentPool> pool) override;
  void UnRegisterPool(const Engine::SceneObject& original) override;
  std::shared_ptr<Data::IScenoComponentPool> TryGetPool(const Engine::SceneObject& original) const override;

 private:
  std::map<const Engine::SceneObject*, std::shared_ptr<Data::IScenoComponentPool>> _pools;
};

// First in, first out, under a container object.
class PoolContainerAdapter final : public Data::IScenoComponentPool {
 public:
  explicit PoolContainerAdapter(Engine::SceneObject& container) : _container(&container) {}

  Engine::SceneObject* TryGetObject() override;
  void Pool(Engine::Ref<Engine::SceneObject> object) override;
  Engine::SceneObject& GetContainer() override { return *_container; }

 private:
  Engine::Ref<Engine::SceneObject> _container;
  std::pmr::unsynchronized_pool_resource _memory;  // keeps what the queue gives back for when it moves on
  std::pmr::deque<Engine::Ref<Engine::SceneObject>> _objects{&_memory};
};

// The pooled object, or a new one under the pool's container.
Engine::SceneObject& takeOrMake(Data::IScenoComponentPool& pool, const Engine::SceneObject& original);

// Shows an entity of a run with an object of that template, from the template's pool where it has one. Either way the
// entity knows where the object goes in the end.
Engine::SceneObject& show(Data::Entity entity, const Engine::SceneObject& original, glm::vec3 place);
// Whom the object of that component shows, or the empty entity.
Data::Entity entityOf(const Engine::Component& component);

}  // namespace Managers
