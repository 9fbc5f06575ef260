#pragma once
// Presents what a run has unlocked, up to four at a time: card after card appears in a flash, skills in the light of
// their quality and after everything else. What is left comes when these are collected.

#include "screens/Results/RewardsScreen.h"
#include "views/marks/Confetti.h"

namespace Screens {

// One card with all that is to be said of it.
class Unlock final : public Engine::Component {
 public:
  void Render(const News& news);
  void PlayAnimation() { animationHandler->StartAnimation(); }
  // What the animation ends with.
  void SkipAnimation();

  void Awake() override;

 private:
  void Appear();
  void StartGlow();

  Ref<OverlaySkillCard> card;
  Ref<Engine::Text> txtTitle, txtDescription;
  Ref<ScenoComponents::OverlayCardAnimatorHandler> animationHandler;
  Ref<Engine::Image> _glow;
  Tween _seq;

  EDITOR(Unlock, Component, card, txtTitle, txtDescription, animationHandler, _glow)
};

class RewardOverlayScreen final : public UI::BaseDisablableScreen {
 public:
  void Collect();
  void SkipAnimation();
  bool CanExecute(Command command) override;
  void Press(int32_t action) override;

 protected:
  void Setup() override;
  void OnAfterActivation() override;
  void OnBeforeDeactivation() override;

 private:
  RewardsScreen& GetResults() const;
  void Play(size_t count);
  void EndFires();
  void Finish();
  bool OnLeftDown(InputRouting::InputState& state) override;

  Ref<SceneObject> tUnlocks;  // its children are as many as fit on the screen
  Ref<UI::CButton> btn;
  Ref<Engine::CanvasGroup> _btnGroup;
  Ref<SceneObject> _deckHint;  // what to do with a new skill
  Ref<InputRouting::SkippableEcsInputRouter> _inputRouter;
  Ref<Engine::Image> _flashLight;
  Ref<::UI::ImageClips> _bigFireEffects, _smallFireEffects;  // burn during the show, the big ones first
  Ref<ScenoComponents::ConfettiGenerator> _confettiGenerator;

  Tween _seq;
  bool _wasOver = false;     // when the last key went down
  bool _isNextPage = false;  // of what did not fit on the first

  EDITOR(RewardOverlayScreen, BaseDisablableScreen, tUnlocks, btn, _btnGroup, _deckHint, _inputRouter, _flashLight,
         _bigFireEffects, _smallFireEffects, _confettiGenerator)
  BINDABLE(RewardOverlayScreen, BaseDisablableScreen, Collect, SkipAnimation)
};

}  // namespace Screens
