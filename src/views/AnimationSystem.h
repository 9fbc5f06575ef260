#pragma once
// Tells the views of units what their units do: stand, walk, turn, are pushed; and passes on the messages by which an
// attack is prepared, an attack or cast begins, a unit dies or charges.

#include "data/Messages.h"
#include "data/SceneLinks.h"
#include "data/Systems.h"

namespace Systems::Animation {

class AnimationSystem final : public ISystem {
 public:
  explicit AnimationSystem(World& world);

  void Run(float dt) override;

 private:
  void OnPreparing(const Messages::AttackPreparingMessage& message) const;
  void OnAttackStarted(const Messages::AttackStartedMessage& message) const;

  std::unique_ptr<EntitySet> _units;  // whose view is ready
  std::vector<Subscription> _subscriptions;
  std::vector<Entity> _walked;
};

}  // namespace Systems::Animation
