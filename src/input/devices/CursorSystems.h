#pragma once
// The game's cursor, and where it stands.

#include "data/Input.h"
#include "ecs/System.h"
#include "engine/scene/Scene.h"

namespace Systems::Input {

using Data::Contracts::ICursor;
using Norvec::Subscription;
using Norvec::World;

// Puts the cursor into the game's scene as soon as that is there.
class CursorCreationSystem final : public Norvec::ISystem {
 public:
  explicit CursorCreationSystem(World& input);
  void Run(float) override {}

 private:
  void Create(Engine::Scene& scene);

  World& _inputWorld;
  Subscription _sceneLoaded;
};

// The cursor follows the mouse, or stands before the player's creature in the direction in which it looks.
class CursorPositionSystem final : public Norvec::ISystem {
 public:
  explicit CursorPositionSystem(World& input);
  void Run(float dt) override;

 private:
  static constexpr float RADIUS = 100;  // from the creature, in the game's pixels

  void SetPaused(bool isPaused);
  void WatchGame(World* game);
  void Refresh();
  ICursor* FindCursor() const;
  glm::vec2 ScreenSize() const;  // in the game's pixels

  World& _inputWorld;
  bool _autoAim = false, _paused = false, _freeMovement = true;
  Norvec::EntitySet& _cursorSet;
  std::unique_ptr<Norvec::EntitySet> _playerSet;
  std::vector<Subscription> _subscriptions;
  Subscription _autoAimSub;
};

}  // namespace Systems::Input
