#include "movement/MapComponents.h"

#include "assets/ContainerManager.h"
#include "data/CoreComponents.h"
#include "data/SceneLinks.h"
#include "engine/scene/TileMap.h"
#include "worlds/WorldManager.h"

namespace Systems {

using namespace Data::Components;
using DataAccess::AssetContainers::ContainerManager;

void Obstacle::Awake() {
  if (!_offsetSprite) return;
  Engine::Transform& transform = GetTransform();
  transform.SetLocalPosition(transform.GetLocalPosition() + glm::vec3(_offsetSprite->size, 0));
}

void Obstacle::Start() {  // now the map is where it stays
  if (!_isAnimated) return;
  if (!_renderer) StandUp();
  _game = Managers::WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) {
    if (game) Play(*game);
  });
}

void Obstacle::StandUp() {
  const auto* shape = GetObject().TryGetComponent<Engine::MapObject>();
  const glm::vec2 middle = shape ? glm::vec2(shape->size.x, -shape->size.y) * 0.5f : glm::vec2(0);
  // Not below the map, which lies on its back and is stretched.
  _picture = &Engine::CreateObject(_animationName);
  _picture->transform.SetPosition(GetTransform().ToWorld({middle, 0}));
  _picture->transform.SetEulerAngles({45, 0, 0});
  _renderer = &_picture->AddComponent<Engine::SpriteRenderer>();
  _renderer->isScenery = true;
}

void Obstacle::Play(Norvec::World& game) {
  const Data::SimpleAnimation* clip = ContainerManager::ObstaclesTransitions().TryGetValue(_animationName);
  if (!clip) return Engine::Log::error("The obstacle {} has no clip \"{}\"", GetObject().name, _animationName);
  _renderer->sprite = clip->sprites.front();
  _entity = game.CreateEntity();
  _entity.Set(*clip);
  _entity.Set(SceneRef<Engine::SpriteRenderer>{_renderer});
  _entity.Set<DontSerialize>();
}

void Obstacle::OnDestroy() {
  _game.Dispose();  // the next run may begin within this frame
  if (_entity.IsAlive()) _entity.Dispose();
  if (_picture) Destroy(*_picture);
}

}  // namespace Systems
