#pragma once
// Puts an entity together before anybody hears of it. Component by component, each one would bring it into containers
// that the next one takes it out of again; so they look at it once, when it is whole. Then handlers learn of all the
// components that it has by then, in the order of their types.
//
//   const Entity timer = assemble(world.CreateEntity(), [&](Entity made) {
//     made.Set(Lifetime{2});
//     made.Set<Expiring>();
//   });
//
// An entity that had components before is changed as always. One assembly inside of another of the same entity is part
// of that.

#include "ecs/Entity.h"
#include "engine/FunctionRef.h"

namespace Norvec {

Entity assemble(Entity entity, Engine::FunctionRef<void(Entity)> build);

}  // namespace Norvec
