#pragma once
// What a map designer can say about places on a map, as types of the objects drawn there.

#include "data/Contracts.h"
#include "engine/scene/Component.h"

namespace Systems {

// Something that stands in the way of some kinds of units; shapes below it count as parts of it.
class Obstacle final : public Engine::Component, public Data::IObstacle {
 public:
  Data::UnitMoveType BlockUnits() const override { return _blockUnits; }

 private:
  Data::UnitMoveType _blockUnits = Data::UnitMoveType::Any;
  EDITOR(Obstacle, Component, _blockUnits)
};

// Where enemies may appear.
class SpawnPoint final : public Engine::Component, public Data::ISpawnPoint {
  EDITOR(SpawnPoint, Component)
};

}  // namespace Systems
