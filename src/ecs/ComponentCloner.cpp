#include "ecs/ComponentCloner.h"

#include "ecs/World.h"

namespace Norvec {

void ComponentCloner::Clone(Entity from, Entity to) {
  World& world = *from.GetWorld();
  const ComponentEnum present = world.Present(from.EntityId);  // handlers may change it meanwhile
  present.ForEach([&](int index) {
    const ComponentType& type = ComponentType::At(index);
    if (from.Has(type) && Copies(type)) type.Copy(from, to, !SimpleSet());
  });
  world.Publish(EntityCloned{from, to});
}

}  // namespace Norvec
