#pragma once
// Says what a pickup was good for: a few words that rise from whoever took it. Those whose effect nobody can miss need
// none. A new level and a secret skill are told in the same way.

#include "data/CoreComponents.h"
#include "ecs/World.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"

namespace Hud {

using Engine::Ref;

class PickupWords final : public Engine::Component {
 public:
  void Say(const std::string& words, Data::Entity unit, float seconds);  // of the game

  void Start() override;
  void Update() override;

 private:
  void OnNewRun(Norvec::World* game);
  void AwaitBurst(Norvec::World& game, Data::Entity unit, float radius);

  Ref<Engine::Text> _text;
  Ref<Engine::CanvasGroup> _group;
  float _time = 1.1f;  // seconds of the game that a pickup's words last
  float _rise = 12;    // interface pixels until they are gone

  Data::Entity _pickup;   // the one that is being collected
  Data::Entity _speaker;  // over whom something stands; none: nothing does
  float _age = 0, _duration = 0;
  Norvec::Subscription _collecting, _collected, _levelled, _burst;

  EDITOR(PickupWords, Component, _text, _group, _time, _rise)
};

}  // namespace Hud
