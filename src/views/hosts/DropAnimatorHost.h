#pragma once
// The view of a pickup. The collector finds the pickup by its collider.

#include "views/hosts/PassingAnimatorHost.h"

namespace ScenoComponents {

class DropAnimatorHost final : public PassingAnimatorHost, public IDrop {
 public:
  void Setup(IAnimationContainer& animations) override;
  void Begin() override { Appear(); }
  void End() override;

 private:
  EDITOR(DropAnimatorHost, PassingAnimatorHost)
};

}  // namespace ScenoComponents
