#pragma once
// Plays one clip on the image beside it, and hides its object when the clip is over: a glow around a card, a blink in
// the shop. The clip is played by the animation system of a world: that of the input world, or of the one it is set up
// in.

#include "assets/ContainerManager.h"
#include "engine/canvas/Image.h"
#include "engine/loop/Routine.h"

namespace ScenoComponents {

class SimpleUIEffectAnimator final : public Engine::Component, public Data::IAnimationEventReceiver {
 public:
  void Setup(Norvec::World& world);
  void SetEffect(float delay = 0);  // from the beginning, after so many seconds of real time
  void RemoveEffect();

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void Process(const std::string& event, const Data::SimpleAnimation& animation, Data::SimpleAnimation& next) override;

 private:
  void Play();
  void Stop();

  DataAccess::AssetContainers::AnimationContainerGroup _containerGroup =
      DataAccess::AssetContainers::AnimationContainerGroup::EffectsTransitions;
  std::string _containerKey, _animKey;
  bool _autoSetup = false;     // in the input world
  bool _playOnEnable = false;  // whenever its object appears

  Data::Entity _eEffect;
  Data::SimpleAnimation _animation;
  Engine::RoutineHandle _delayHandle;
  Engine::Subscription _inputWorld;

  EDITOR(SimpleUIEffectAnimator, Component, _containerGroup, _containerKey, _animKey, _autoSetup, _playOnEnable)
};

}  // namespace ScenoComponents
