#pragma once
// The view of an effect. It lies on the ground or stands a little nearer to the camera than what was there before.
// Skills hang what the effect brings about on one of its clips: it waits for the first event of that clip, its end if
// the clip marks no frame before. Of an effect that reaches as far as its Radius, the variation of that size is shown.

#include "views/hosts/PassingAnimatorHost.h"

namespace ScenoComponents {

class EffectAnimatorHost final : public PassingAnimatorHost, public ISimpleEffect {
 public:
  void Setup(IAnimationContainer& animations, const std::string& address) override;
  void Begin() override { Appear(); }
  void End() override;
  bool IsDestroying() const override { return _isDestroying; }
  Entity TryAllocatePayloadForEvent(Events event = Events::Out) override;

  void SetPosition(glm::vec3 position) override;
  void Process(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next) override;

 private:
  void Place();
  void ProcessClip(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next);
  bool IsHeld() const;
  void Release(size_t event) const;
  void Trigger(TriggerType type) const;

  static inline int _zOrderCounter = 0;
  float _zOrder = 0;  // how far it is moved towards the camera

  EDITOR(EffectAnimatorHost, PassingAnimatorHost)
};

}  // namespace ScenoComponents
