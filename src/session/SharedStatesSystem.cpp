#include "session/SharedStatesSystem.h"

#include "data/Interactions.h"
#include "data/Movement.h"

namespace Systems {

template <class State>
static void releaseTheGone(Entity unit) {
  auto& holders = unit.Get<Holders<State>>().entities;
  std::erase_if(holders, [](Entity holder) { return !holder.IsAlive(); });
  if (holders.empty()) endState<State>(unit);
}

SharedStatesSystem::SharedStatesSystem(World& world) : _world(world), _isRestored(world.Has<Restoring>()) {
  forEachSharedState([&]<class State>() {
    _held.push_back({world.GetEntities().With<Holders<State>>().SharedSet(), releaseTheGone<State>});
  });
}

void SharedStatesSystem::Run(float) {
  if (!IsEnabled()) return;
  if (std::exchange(_isRestored, false)) FreeTheUnheld();
  for (const Held& held : _held)
    if (held.units.Count() > 0)
      for (const Entity unit : copyOf(held.units.GetEntities())) held.releaseTheGone(unit);
}

// What such a unit was about to do is over, too: nobody would bring it to its end.
void SharedStatesSystem::FreeTheUnheld() {
  forEachSharedState([this]<class State>() {
    const auto units =
        _world.GetEntities().template With<State>().template Without<Holders<State>, Dying, Disposing>().AsSet();
    for (const Entity unit : copyOf(units->GetEntities())) {
      if (std::same_as<State, Controlled> && unit.IsEnabled<Acceleration>()) {  // it flies, and will land
        hold<State>(unit, unit);
        continue;
      }
      endState<State>(unit);
      _world.Publish(Messages::AbortedMessage{unit});
    }
  });
}

}  // namespace Systems
