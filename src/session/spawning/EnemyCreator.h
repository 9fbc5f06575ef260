#pragma once
// Turns the wishes of spawning systems into units, after the frame in which they were made. Units that would appear on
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
  // A unit that can't be made is missing; neither the others nor whoever asked suffer from it.
  void Spawn(const UnitSpawningMessage& wish, glm::vec2 position, glm::vec2 pushTo);
  // Which way the wish's unit is pushed by those before it; a unit right on another's place is moved aside.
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
