/*
 * Owns one entity in a world and gives it a clip, which that world's animation system then plays
 * on this object's image. Setup has to come first: without a live entity SetEffect and Play do
 * nothing. Play and RemoveEffect also show and hide the object, so a clip set to play on enabling
 * starts and stops along with it.
 */
#include "views/SimpleUIEffectAnimator.h"

#include "data/EntityExtensions.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {

using DataAccess::AssetContainers::ContainerManager;

void SimpleUIEffectAnimator::Awake() {
  if (!_autoSetup || _eEffect.IsAlive()) return;
  _inputWorld = Managers::WorldManager::SubscribeWorld(Global::Worlds::INPUT, [this](Norvec::World* world) {
    if (world) Setup(*world);
  });
}

void SimpleUIEffectAnimator::Setup(Norvec::World& world) {
  if (_eEffect.IsAlive()) _eEffect.Dispose();
  _eEffect = world.CreateEntity();
  Data::WrapUIAnimator(_eEffect, *GetComponent<Engine::Image>(), true);
  // A later setup in another world keeps the clip that was loaded first and leaves the object
  // shown or hidden as it was.
  if (!_animation.IsEmpty()) return;
  _animation = ContainerManager::GetAnimationsContainer(_containerGroup, _containerKey).Get(_animKey);
  _animation.eventReceiver = static_cast<Data::IAnimationEventReceiver*>(this);
  if (!_playOnEnable) {
    GetObject().SetActive(false);
  } else if (GetObject().IsActiveInHierarchy()) {
    // OnEnable may have come before there was an entity, and then it started nothing.
    Play();
  }
}

void SimpleUIEffectAnimator::SetEffect(float delay) {
  if (!_eEffect.IsAlive()) return;
  _delayHandle.Stop();
  if (delay <= 0) return Play();
  _delayHandle = Engine::Routine::CallAfter(
      this, delay, [this] { Play(); }, Engine::Segment::RealTime);
}

void SimpleUIEffectAnimator::Play() {
  if (!_eEffect.IsAlive()) return;
  _eEffect.Set(_animation);
  GetObject().SetActive(true);
}

void SimpleUIEffectAnimator::Stop() {
  _delayHandle.Stop();
  if (_eEffect.IsAlive()) _eEffect.Disable<Data::SimpleAnimation>();  // whose event may have led here
}

void SimpleUIEffectAnimator::RemoveEffect() {
  Stop();
  GetObject().SetActive(false);
}

void SimpleUIEffectAnimator::OnEnable() {
  if (_playOnEnable) SetEffect();
}

void SimpleUIEffectAnimator::OnDisable() {
  if (_playOnEnable) Stop();
}

void SimpleUIEffectAnimator::OnDestroy() {
  if (_eEffect.IsAlive()) _eEffect.Dispose();
}

void SimpleUIEffectAnimator::Process(const std::string& event, const Data::SimpleAnimation&, Data::SimpleAnimation&) {
  // With the key "glow" this waits for the event "glow-0".
  if (event == _animKey + "-0") RemoveEffect();
}

}  // namespace ScenoComponents
