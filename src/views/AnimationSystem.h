#pragma once
// Tells the views of units what their units do: stand, walk, turn, are pushed; and passes on the messages by which an
// attack is prepared, an attack or cast begins, a unit dies or charges.

#include "data/CoreComponents.h"
#include "data/Messages.h"
#include "data/SceneLinks.h"
#include "ecs/System.h"

namespace Systems::Animation {

using Data::Entity;

class AnimationSystem final : public Norvec::ISystem {
 public:
  explicit AnimationSystem(Norvec::World& world);

  void Run(float dt) override;

 private:
  void OnPreparing(const Data::Messages::AttackPreparingMessage& message) const;
  void OnAttackStarted(const Data::Messages::AttackStartedMessage& message) const;

  std::unique_ptr<Norvec::EntitySet> _units;  // whose view is ready
  std::vector<Norvec::Subscription> _subscriptions;
  std::vector<Entity> _walked;
};

}  // namespace Systems::Animation
