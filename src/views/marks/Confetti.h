#pragma once
// Confetti over a reward: the pieces shoot up from the bottom of the generator's rectangle, each to a height of its
// own, and flutter down and out of it. They fly on while the game stands still.

#include "ecs/System.h"
#include "engine/canvas/Image.h"
#include "engine/loop/Tween.h"

namespace ScenoComponents {

class ConfettiGenerator final : public Engine::Component {
 public:
  void Setup();  // makes the pieces, once
  void PlayAnimation();
  void SkipAnimation();

  void Update() override;

 private:
  Engine::Tween Fly(const Engine::Ref<Engine::Image>& piece, float depth);
  void Finish();

  int _confettiAmount = 40;
  float _fireTime = 0.5f;  // seconds, like all times here
  float _fallingMinTime = 1.5f, _fallingMaxTime = 3;
  float _spawnRate = 0.02f;  // between the starts of two pieces
  float _fillHeight = 0.5f;  // the part of the height, from the top, over which the pieces spread
  float _delay = 0;
  Engine::Ref<const Engine::SceneObject> _confettiTemplate;
  Engine::Ref<Engine::SceneObject> _confettiContainer;  // is shown while they fly

  Norvec::World _localWorld;  // of the pieces' clips
  std::unique_ptr<Norvec::ISystem> _clips;
  std::vector<Engine::Ref<Engine::Image>> _confetti;
  Engine::Tween _flight;

  EDITOR(ConfettiGenerator, Component, _confettiAmount, _fireTime, _fallingMinTime, _fallingMaxTime, _spawnRate,
         _fillHeight, _delay, _confettiTemplate, _confettiContainer)
};

// Beside the keyframes that reveal a card: passes on their events.
class OverlayCardAnimatorHandler final : public Engine::Component {
 public:
  Engine::Event<> OnCardCreate, OnGlowStart;

  void Awake() override { FinishAnimation(); }
  void StartAnimation() { GetObject().SetActive(true); }
  void FinishAnimation() { GetObject().SetActive(false); }
  void card_create() { OnCardCreate(); }
  void glow_start() { OnGlowStart(); }

  EDITOR(OverlayCardAnimatorHandler, Component)
  BINDABLE(OverlayCardAnimatorHandler, Component, card_create, glow_start)
};

}  // namespace ScenoComponents
