#pragma once
// Payloads that carry a message, or a change to somebody's components. Both wait packed in a container like any other
// payload and happen when that is opened. Without a container they happen in the next step.

#include "data/EntityExtensions.h"
#include "data/Interactions.h"
#include "data/Systems.h"

namespace Systems {

// Publishes what was packed by PackMessage.
struct UnpackMessageSystem final : AEntitySetSystem {
  using Query = Filters<With<Marker<UnpackMessageSystem>>, Without<Disposing, Payload>>;
  explicit UnpackMessageSystem(World& world);

 protected:
  void Update(float, Entity carrier) override;

 private:
  // Goes through the queue in place of the message, whose type is known only now.
  struct Envelope {
    Entity carrier;
    const ComponentType* type;
    std::shared_ptr<void> message;
  };
  Subscription _opening;
};

// Changes the components that are marked on the carrier, `Mark<UnpackDisableComponentSystem, Busy>(carrier)`. They are
// those of the entity in the carrier's EntityLink, or its own. A marked `Disposing` concerns the carrier alone, which
// then goes once it has served.
template <class TSystem>
class UnpackComponentSystem : public AEntitySetSystem {
 public:
  using Query = Filters<With<Marker<TSystem>>, Without<Disposing, WaitingInteraction, Payload>>;
  using AEntitySetSystem::AEntitySetSystem;

 protected:
  void Update(float, Entity carrier) override {
    const Entity target = carrier.IsEnabled<EntityLink>() ? carrier.Get<EntityLink>() : carrier;
    ComponentEnum marked = carrier.Get<Marker<TSystem>>().components;
    const int disposing = typeOf<Disposing>().index;
    if (marked.Has(disposing)) Record(carrier).template Set<Disposing>();
    marked.Remove(disposing);
    marked.ForEach([&](int type) { TSystem::Change(target, ComponentType::At(type)); });
    Record(carrier).template Remove<Marker<TSystem>>();
  }
};

struct UnpackDisableComponentSystem final : UnpackComponentSystem<UnpackDisableComponentSystem> {
  using UnpackComponentSystem::UnpackComponentSystem;
  static void Change(Entity entity, const ComponentType& type) { entity.Disable(type); }
};
struct UnpackEnableComponentSystem final : UnpackComponentSystem<UnpackEnableComponentSystem> {
  using UnpackComponentSystem::UnpackComponentSystem;
  static void Change(Entity entity, const ComponentType& type) { entity.Enable(type); }
};
struct UnpackRemoveComponentSystem final : UnpackComponentSystem<UnpackRemoveComponentSystem> {
  using UnpackComponentSystem::UnpackComponentSystem;
  static void Change(Entity entity, const ComponentType& type) { entity.Remove(type); }
};
struct UnpackSetComponentSystem final : UnpackComponentSystem<UnpackSetComponentSystem> {
  using UnpackComponentSystem::UnpackComponentSystem;
  static void Change(Entity entity, const ComponentType& type);  // to the default value
};

}  // namespace Systems
