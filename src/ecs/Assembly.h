#pragma once
// Builds an entity and announces it once, when it is whole. If each component were announced by itself, it would bring
// the entity into containers that the next one takes it out of again. Handlers then hear of all the components that it
// has at the end, in the order of their types.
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
