#pragma once

#include "data/SharedStates.h"
#include "data/Systems.h"

namespace Systems {

// Ends the states whose holders have left the world. Files of older versions don't say who holds a state: whoever has
// one there is free as soon as the run goes on.
class SharedStatesSystem final : public ISystem {
 public:
  explicit SharedStatesSystem(World& world);
  void Run(float) override;

 private:
  struct Held {
    EntitySet& units;
    void (*releaseTheGone)(Entity unit);
  };
  void FreeTheUnheld();

  World& _world;
  std::vector<Held> _held;  // a set for each state
  bool _isRestored;
};

}  // namespace Systems
