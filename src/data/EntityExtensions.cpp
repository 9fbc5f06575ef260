#include "data/EntityExtensions.h"

namespace Data {

using namespace Components;

std::string GetName(Entity entity) {
  const auto* named = entity.TryGet<EcsEntityNameComponent>();
  return named ? named->name : entity.ToText();
}

bool HasWorld(Entity entity) {
  const World* world = entity.GetWorld();
  return world && entity.EntityId >= 0 && entity.EntityId <= world->LastEntityId();
}

Engine::SceneObject* TryGetSceneObject(Entity entity) {
  const auto* scene = entity.TryGet<ScenoComponent>();
  return scene ? scene->object.Get() : nullptr;
}

}  // namespace Data
