#pragma once
// How a run ends: won when nothing is left that has to be beaten, lost with the player's creature. The endless mode
// only ends. Whoever takes part in the end sends a GameSessionEndingMessage with a flag of its own; the run is over
// when all flags have come.

#include "data/Messages.h"
#include "data/Systems.h"

namespace Systems {

// A component of the game world: something on the screen shows the victory and sends `UIReady` afterwards. Nobody waits
// for that flag unless this is set.
struct ShowsVictory {
  SAVED(Never)
};

// Whether the player has won: nothing is left to beat, though the last boss may still be falling. From then on the run
// can't be lost, and nothing new begins in it. Never in the endless mode.
bool isWon(World& world);
// Whether the run is won, or the player's creature is falling apart: from then on it only leads to its results. The
// last explosion may still turn a loss into a victory.
bool isDecided(World& world);
// Ends the run as it stands now.
void conclude(World& world);

// The bosses that have to be beaten, as long as they are in the world: the last ones may still be falling.
EntitySet& lastBosses(World& world);
// What all of them who have come have left of their health together, from 0 to 1. The fallen have none.
float healthOfLastBosses(World& world);

// Tells so once the last boss is gone, and again with each death after that, for those who have come since.
class VictorySystem final : public ISystem {
 public:
  explicit VictorySystem(World& world);
  void Run(float dt) override;

 private:
  World& _world;
  EntitySet& _winConditions;
  std::unique_ptr<EntitySet> _gone;  // of the dead, since the last step
  bool _isWon = false;
};

// Ends the run when the player's creature has gone after its death.
class SessionEndedSystem final : public ISystem {
 public:
  explicit SessionEndedSystem(World& world);
  void Run(float dt) override;

 private:
  World& _world;
  EntitySet& _dying;
  bool _isOver = false;
};

// A dying creature takes along whoever stands near.
class LossExplosionSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<PlayerComponent>, Without<Disposing>, WhenAdded<Dying>>;
  explicit LossExplosionSystem(World& world);

 protected:
  void Update(float dt, Entity player) override;

 private:
  void HearEnding(Entity player);

  GenericAnimationProcessor _ending;  // hears the rest of its last animation
  Engine::Subscription _exploded;
};

}  // namespace Systems
