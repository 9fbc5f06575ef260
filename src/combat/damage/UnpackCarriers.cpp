#include "combat/damage/UnpackCarriers.h"

namespace Systems {

UnpackMessageSystem::UnpackMessageSystem(World& world)
    : AEntitySetSystem(world), _opening(world.Subscribe<Envelope>([&world](const Envelope& envelope) {
        envelope.type->Publish(world.WorldId, envelope.message.get());
        if (envelope.carrier.IsAlive()) envelope.carrier.Remove(*envelope.type);
      })) {}

void UnpackMessageSystem::Update(float, Entity carrier) {
  const ComponentEnum marked = carrier.Get<Marker<UnpackMessageSystem>>().components;
  marked.ForEach([&](int index) {
    const ComponentType& type = ComponentType::At(index);
    if (&type == &typeOf<Disposing>()) return Record(carrier).Set<Disposing>(), void();
    if (const void* message = carrier.Get(type)) Post(Envelope{carrier, &type, type.MakeCopy(message)});
  });
  Record(carrier).Remove<Marker<UnpackMessageSystem>>();
}

void UnpackSetComponentSystem::Change(Entity entity, const ComponentType& type) {
  std::vector<std::max_align_t> value(type.size / sizeof(std::max_align_t) + 1);
  type.construct(value.data());
  type.Set(entity, value.data(), true);
  if (type.destroy) type.destroy(value.data());
}

}  // namespace Systems
