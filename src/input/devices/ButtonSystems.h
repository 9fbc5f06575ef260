#pragma once
// Keep the flags of the input world's buttons, and act on them: AddCallbacksSystem raises them as the keys say,
// RepeatSystem again while a direction is held, PressedActionsSystem and ReleasedActionsSystem carry out what they
// mean.

#include "data/Input.h"
#include "ecs/System.h"
#include "engine/device/Controls.h"
#include "worlds/Screens.h"

namespace Systems::Input {

using Data::Entity;
using namespace Data::Components::Input;
using Norvec::Filters;
using Norvec::With;
using Norvec::World;

class AddCallbacksSystem final : public Norvec::AEntitySetSystem {
 public:
  using Query = Filters<Norvec::WhenAdded<ButtonAction>>;
  explicit AddCallbacksSystem(World& input);

 protected:
  void Update(float dt, Entity button) override;

 private:
  std::vector<Norvec::Subscription> _subscriptions;
};

// Whoever walks into a shop holds a direction that means nothing to the shop: another screen hears no more of it until
// it is pressed anew.
class RepeatSystem final : public Norvec::AEntitySetSystem {
 public:
  using Query = Filters<With<IsPressed, ButtonAction, Repeat>, Norvec::Without<Pressed>>;
  explicit RepeatSystem(World& input);

 protected:
  void Update(float dt, Entity button) override;

 private:
  Global::UI::ScreenType _currentScreen{};
  Norvec::Subscription _screenChanged;
};

class PressedActionsSystem final : public Norvec::AEntitySetSystem {
 public:
  using Query = Filters<With<ButtonAction, Pressed>>;
  explicit PressedActionsSystem(World& input);

 protected:
  void Update(float dt, Entity button) override;

 private:
  Global::UI::ScreenType _currentScreen{};
  Norvec::Subscription _screenChanged;
};

struct ReleasedActionsSystem final : Norvec::AEntitySetSystem {
  using Query = Filters<With<ButtonAction, Released>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float dt, Entity button) override;
};

}  // namespace Systems::Input
