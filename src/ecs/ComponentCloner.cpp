#include "ecs/ComponentCloner.h"

#include "ecs/World.h"

namespace Norvec {

void ComponentCloner::Clone(Entity from, Entity to) {
  World& world = *from.GetWorld();
  const size_t count = world.PooledTypes().size();  // what handlers add meanwhile is not part of the original
  for (size_t i = 0; i < count; ++i) {
    const ComponentType& type = *world.PooledTypes()[i];
    if (from.Has(type) && Copies(type)) type.Copy(from, to, !SimpleSet());
  }
  world.Publish(EntityCloned{from, to});
}

}  // namespace Norvec
