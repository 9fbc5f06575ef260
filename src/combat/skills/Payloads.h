#pragma once
// Small operations on containers and payloads; see AttackFactory.

#include "data/EntityExtensions.h"
#include "data/TargetType.h"

namespace Systems {

using namespace Data;
using namespace Data::Components;

// Copies those of the components that `from` has. Disabled ones stay disabled.
template <class... T>
void copyComponents(Entity from, Entity to) {
  const auto copy = [&]<class C>(std::type_identity<C>) {
    if (!from.Has<C>()) return;
    from.IsEnabled<C>() ? to.Set(from.Get<C>()) : to.SetDisabled(from.Get<C>());
  };
  (copy(std::type_identity<T>()), ...);
}

// Packs the payload into the container, and tells it whose attack it belongs to and at whom that is aimed.
inline void pack(Entity payload, Entity container) {
  payload.Set(Payload{container});
  copyComponents<Source, CreatedBy, SkillType, TargetType>(container, payload);
  if (!container.Has<CreatedBy>()) payload.Set(CreatedBy{container.Get<PayloadContainer>().host});
  if (container.Has<TargetType>() || !container.Has<Source>()) return;
  if (const auto* side = container.Get<Source>().value.TryGet<TargetType>()) payload.Set(side->OppositeTeam(true));
}

// Publishes the message when the container is opened.
template <class M>
void packMessage(Entity container, const M& message) {
  const Entity carrier = container.GetWorld()->CreateEntity();
  pack(carrier, container);
  PackMessage(carrier, message, true);
}

}  // namespace Systems
