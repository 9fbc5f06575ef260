#pragma once
// Systems in the order in which they work. Each room of the game gives the stretches of a step that are its own, as
// functions that fill such a list; the game's schedule and the room's tests share them:
//
//   void passTime(SystemList& step) { step.Add<CooldownSystem>().Add<LifetimeSystem>(); }

#include "ecs/System.h"

namespace Norvec {

class SystemList {
 public:
  using Stretch = void (*)(SystemList&);

  explicit SystemList(World& world, std::span<const Stretch> stretches = {}) : _world(world) {
    for (const Stretch fill : stretches) fill(*this);
  }

  template <class T, class... A>
  SystemList& Add(A&&... arguments) {
    _systems.push_back(Make<T>(_world, std::forward<A>(arguments)...));
    return *this;
  }
  World& GetWorld() const { return _world; }
  std::vector<std::unique_ptr<ISystem>> Take() { return std::move(_systems); }

 private:
  World& _world;
  std::vector<std::unique_ptr<ISystem>> _systems;
};

}  // namespace Norvec
