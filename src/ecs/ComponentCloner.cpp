#include "ecs/ComponentCloner.h"

#include "ecs/Assembly.h"
#include "ecs/World.h"

namespace Norvec {

void ComponentCloner::Clone(Entity from, Entity to) {
  World& world = *from.GetWorld();
  const ComponentEnum present = world.Present(from.EntityId);  // handlers may change it meanwhile
  assemble(to, [&](Entity copy) {
    present.ForEach([&](int index) {
      const ComponentType& type = ComponentType::At(index);
      if (from.Has(type) && Copies(type)) type.Copy(from, copy, !SimpleSet());
    });
  });
  world.Publish(EntityCloned{from, to});
}

}  // namespace Norvec
