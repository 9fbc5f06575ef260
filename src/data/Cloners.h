#pragma once
// Copies of whole skills and projectiles. After each copied entity, EntityCloned is published (see ComponentCloner).

#include "data/CoreComponents.h"
#include "data/Interactions.h"
#include "ecs/ComponentCloner.h"
#include "ecs/EntityContainers.h"

namespace Data {

// Copies everything but these types.
template <class... TIgnored>
class IgnoreComponentCloner final : public Norvec::ComponentCloner {
 protected:
  bool Copies(const Norvec::ComponentType& type) const override {
    return ((&type != &Norvec::typeOf<TIgnored>()) && ...);
  }
};

// Copies payload containers together with their payloads. Payloads that name each other (ClonePayloads) have copies
// that name the copies. What a component holds for itself is copied too.
class PayloadCloner final : public Norvec::ComponentCloner {
 public:
  PayloadCloner();
  bool SimpleSet() const override { return false; }

  using ComponentCloner::Clone;
  // The copy of the container, always enabled, with copies of all its payloads.
  Entity Clone(Norvec::World& world, Entity ePayloadContainer,
               const Norvec::EntityMultiMap<Components::Payload>& payloadsMap);
  // Copies these payloads into another container.
  void Clone(Norvec::World& world, Entity eCopyContainer, std::span<const Entity> payloads);
  // A copy that stays in the payload's own container.
  Entity CloneWithinSameContainer(Entity ePayload);

 private:
  struct Copied {
    std::vector<Entity> originals, copies;  // side by side
    Entity CopyOf(Entity original) const;   // the original itself when it is not being copied
  };
  struct ClonePayloadsCopyProcessor;

  std::shared_ptr<Copied> _copied;
  std::shared_ptr<ClonePayloadsCopyProcessor> _clonesCopyProcessor;
};

// The copy of an awaiter waits for the same interactions. The game world has it from its start.
class WaitingInteractionCopyProcessor final : public Norvec::IComponentCopyProcessor<Components::WaitingInteraction> {
 public:
  Components::WaitingInteraction Copy(const Components::WaitingInteraction& component) override { return component; }
  void PostProcessing(Entity eSource, Entity eTarget, bool isEnabled) override;
};

}  // namespace Data
