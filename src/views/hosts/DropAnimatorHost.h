#pragma once
// The view of a pickup. The collector finds the pickup by its collider, and it flies to whom it has as `Target` in the
// end.

#include "views/hosts/PassingAnimatorHost.h"

namespace ScenoComponents {

class DropAnimatorHost final : public PassingAnimatorHost, public IDrop {
 public:
  void Setup(IAnimationContainer& animations) override;
  void Begin() override { Appear(); }
  void End() override;
  void Update() override;
  void Reset() override;

 private:
  Entity _collector;
  glm::vec3 _start{0};
  float _time = 0;  // seconds since it was collected

  EDITOR(DropAnimatorHost, PassingAnimatorHost)
};

}  // namespace ScenoComponents
