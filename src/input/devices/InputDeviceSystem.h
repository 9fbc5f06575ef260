#pragma once
// Which kind of device is used, and whether it points at things.

#include "ecs/System.h"
#include "ecs/World.h"

namespace Systems::Input {

using Norvec::Subscription;
using Norvec::World;

// Follows the device that was used last, and ends what was pressed on the one before. On a keyboard, keys lead from a
// look key in a run, or a direction on a screen, until the mouse is used: meanwhile nothing is pointed at. They also
// lead after a pad or a finger. While a button of the mouse is down, directions do nothing on screens: whoever clicks
// may already reach for the keys to walk.
class InputDeviceSystem final : public Norvec::ISystem {
 public:
  explicit InputDeviceSystem(World& input);
  void Run(float) override {}

 private:
  void Refresh();
  void LetKeysLead(bool onScreen);
  void CountPads();

  World& _inputWorld;
  bool _keysLead = true;  // as soon as one is pressed; nobody knows yet where the mouse lies
  std::vector<Subscription> _subscriptions;
};

}  // namespace Systems::Input
