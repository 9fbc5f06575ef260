#include "views/ScenePoolContainer.h"

#include "assets/ContainerManager.h"
#include "worlds/SceneObjectPool.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {

using Managers::WorldManager;

void ScenePoolContainer::Awake() {
  const auto pool = std::make_shared<Managers::PoolContainerAdapter>(GetObject());
  WorldManager::Get<Data::ISceneObjectPool>(Global::Worlds::ROOT).RegisterPool(*_template, pool);
  for (int i = 0; i < _warmupSize; ++i) pool->Pool(&Instantiate(*_template, &GetObject()));
}

void ScenePoolContainer::OnDestroy() {
  const Norvec::World* root = WorldManager::GetWorld(Global::Worlds::ROOT);
  auto* pools = root ? root->TryGet<Data::ISceneObjectPool>() : nullptr;
  if (pools && _template) pools->UnRegisterPool(*_template);
}

void PoolLoader::Awake() {
  Instantiate(DataAccess::AssetContainers::ContainerManager::Pools().Get(_key), &GetObject());
}

}  // namespace ScenoComponents
