#pragma once
// Where the player wants to go and look, and where the mouse is: on the input world, with axes turned round as the
// settings say.

#include "ecs/System.h"
#include "ecs/World.h"

namespace Systems::Input {

using Norvec::Subscription;
using Norvec::World;

class InputReceiverSystem final : public Norvec::ISystem {
 public:
  explicit InputReceiverSystem(World& input);
  void Run(float dt) override;

 private:
  void OnMoveInput();
  void OnLookInput();
  // The direction of two axes, of length 1; zero at rest.
  glm::vec2 DirectionOf(std::string_view horizontal, std::string_view vertical) const;

  World& _inputWorld;
  bool _xAxisInverted = false, _yAxisInverted = false, _paused = false;
  std::vector<Subscription> _subscriptions;
};

}  // namespace Systems::Input
