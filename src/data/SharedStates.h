#pragma once
// States that several causes may bring about in a unit at once. It is busy with a blow and with a stun, or stunned by
// two cards. Each cause holds the state with an entity that stands for it: a status, an attack, a charge, or the unit
// for what it does by itself. A state ends when the last of them lets go or has left the world, and all of them end
// with the unit's life. Who only wants to know asks the unit: `unit.IsEnabled<Busy>()`.
//
//   hold<Busy>(unit, charge);
//   letGo<Busy>(unit, charge);  // else it ends with the charge

#include "data/CoreComponents.h"

namespace Data {

// Of a unit in that state. There is always one.
template <class State>
struct Holders {
  ECS(256, 4096)
  SAVED(Alone)
  Engine::PooledList<EntityLink> entities;
};

// Calls `action` with the type of each such state.
template <class Action>
void forEachSharedState(const Action& action) {
  using namespace Components;
  const auto call = [&]<class... State>(std::type_identity<State>...) { (action.template operator()<State>(), ...); };
  call(std::type_identity<Controlled>(), std::type_identity<Busy>(), std::type_identity<Casting>(),
       std::type_identity<Stunned>(), std::type_identity<FreezeAnimations>());
}

template <class State>
void hold(Entity unit, Entity holder) {
  if (!unit.IsAlive() || unit.IsEnabled<Components::Dying>()) return;
  if (!unit.Has<Holders<State>>()) unit.Set(Holders<State>{});
  auto& entities = unit.Get<Holders<State>>().entities;
  if (std::ranges::find(entities, holder) == entities.end()) entities.push_back(holder);
  if (!unit.IsEnabled<State>()) unit.Set<State>();
}

template <class State>
bool isHeldBy(Entity unit, Entity holder) {
  const auto* holders = unit.TryGet<Holders<State>>();
  return holders && std::ranges::find(holders->entities, holder) != holders->entities.end();
}

// Whoever holds it.
template <class State>
void endState(Entity unit) {
  using namespace Components;
  unit.Remove<Holders<State>>();
  // Units are made with some of them, switched off.
  constexpr bool isSwitched = std::same_as<State, Busy> || std::same_as<State, Casting> || std::same_as<State, Stunned>;
  isSwitched ? unit.Disable<State>() : unit.Remove<State>();
}

template <class State>
void letGo(Entity unit, Entity holder) {
  if (!unit.IsAlive()) return;
  auto* holders = unit.TryGet<Holders<State>>();
  if (holders) std::erase(holders->entities, holder);
  if (!holders || holders->entities.empty()) endState<State>(unit);
}

}  // namespace Data
