#pragma once
// The moment in which the player's creature reaches a new level: light goes down all around, and a ring of it bursts
// out of the creature. It comes many times a run, so it is short and nobody loses sight of the fight.

#include "ecs/World.h"
#include "engine/canvas/Canvas.h"

namespace Hud {

class LevelLight final : public Engine::Component {
 public:
  void Start() override;
  void Update() override;

 private:
  void OnNewRun(Norvec::World* game);

  Engine::Ref<Engine::CanvasGroup> _dusk;
  float _depth = 0.4f;  // how dark it gets
  float _time = 0.6f;   // seconds of the game until it is light again

  float _left = 0;
  Norvec::Subscription _levelled;

  EDITOR(LevelLight, Component, _dusk, _depth, _time)
};

}  // namespace Hud
