#pragma once
// Where the player wants to go and look, how large the screen is in the game's own pixels, which kind of device is
// used, and where the game's cursor stands. All of it lies on the input world.

#include "data/Messages.h"
#include "data/Persistence.h"
#include "ecs/System.h"
#include "engine/draw/Camera.h"

namespace Systems::Input {

using namespace Data;
using namespace Data::Components::Input;
using namespace Data::Messages;
using Norvec::Subscription;
using Norvec::World;

// The screen's smallest size, in its own pixels; larger screens show these pixels as whole multiples.
inline constexpr glm::ivec2 REFERENCE_SIZE{640, 360};

class InputReceiverSystem final : public Norvec::ISystem {
 public:
  explicit InputReceiverSystem(World& input);
  void Run(float dt) override;

 private:
  void OnMoveInput();
  void OnLookInput();
  // The direction of two axes, of length 1; zero at rest.
  glm::vec2 DirectionOf(std::string_view horizontal, std::string_view vertical) const;

  World& _inputWorld;
  bool _xAxisInverted = false, _yAxisInverted = false, _paused = false;
  std::vector<Subscription> _subscriptions;
};

class ResolutionSystem final : public Norvec::AComponentSystem<Window> {
 public:
  explicit ResolutionSystem(World& input);
  static Window Measure(glm::ivec2 screen);
  static bool LeavesRim(glm::ivec2 screen);  // beside all whole pixels of the game, on all sides

 protected:
  void Update(float dt, Window& window) override;

 private:
  const Data::Components::Settings& _settings;
};

// Follows the device that was used last. On a keyboard, keys lead from a look key in a run, or a direction on a screen,
// until the mouse is used: meanwhile nothing is pointed at. They also lead after a pad or a finger.
class InputDeviceSystem final : public Norvec::ISystem {
 public:
  explicit InputDeviceSystem(World& input);
  void Run(float) override {}

 private:
  void Refresh();
  void LetKeysLead(bool onScreen);
  void CountPads();

  World& _inputWorld;
  bool _keysLead = true;  // as soon as one is pressed; nobody knows yet where the mouse lies
  std::vector<Subscription> _subscriptions;
};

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
