#pragma once
// What a map designer can say about places on a map, as types of the objects drawn there.

#include "data/Contracts.h"
#include "engine/draw/SpriteRenderer.h"

namespace Systems {

// Something that stands in the way of some kinds of units; shapes below it count as parts of it. It may be alive: then
// a clip of the sheet "Maps/Obstacles" plays for as long as a run lasts. Without a renderer of its own the clip stands
// upright in the middle of the obstacle.
class Obstacle final : public Engine::Component, public Data::IObstacle {
 public:
  Data::UnitMoveType BlockUnits() const override { return _blockUnits; }

  void Awake() override;
  void Start() override;
  void OnDestroy() override;

 private:
  void StandUp();
  void Play(Norvec::World& game);

  const Engine::Sprite* _offsetSprite = nullptr;  // moves the obstacle by its size
  Data::UnitMoveType _blockUnits = Data::UnitMoveType::Any;
  bool _isAnimated = false;
  std::string _animationName;
  Engine::OptionalRef<Engine::SpriteRenderer> _renderer;

  Engine::Ref<Engine::SceneObject> _picture;  // made for lack of a renderer
  Data::Entity _entity;                       // plays the clip
  Engine::Subscription _game;

  EDITOR(Obstacle, Component, _offsetSprite, _blockUnits, _isAnimated, _animationName, _renderer)
};

// Where enemies may appear.
class SpawnPoint final : public Engine::Component, public Data::ISpawnPoint {
  EDITOR(SpawnPoint, Component)
};

}  // namespace Systems
