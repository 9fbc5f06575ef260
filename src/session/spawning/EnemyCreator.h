#pragma once
// Makes the units that spawning systems ask for, at the end of the frame in which they do. Units that would appear on
// top of each other are pushed apart.

#include <deque>

#include "data/Messages.h"
#include "database/Tables.h"
#include "engine/scene/Component.h"

namespace ScenoComponents {

using namespace Data;
using namespace Data::Messages;

class EnemyCreator final : public Engine::Component {
 public:
  void Start() override;
  void LateUpdate() override;

 private:
  void Watch(Norvec::World* game);
  void On(const UnitSpawningMessage& message);
  // A unit that can't be made is left out; the error is logged, and the others come all the same.
  void Spawn(const UnitSpawningMessage& wish, glm::vec2 position, glm::vec2 pushTo);
  // Which way a unit is pushed by those asked for before it; one right on another's place is moved aside.
  glm::vec2 PushOf(std::span<const UnitSpawningMessage> before, glm::vec2& position);
  static void Push(Entity unit, glm::vec2 pushTo);

  Norvec::World* _world = nullptr;
  const Database::Level* _level = nullptr;
  std::vector<UnitSpawningMessage> _spawnQueue;
  int _count = 0;
  Norvec::Subscription _game, _spawning, _saving, _phases;

  EDITOR(EnemyCreator, Component)
};

}  // namespace ScenoComponents
