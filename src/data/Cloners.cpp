#include "data/Cloners.h"

#include "ecs/Assembly.h"

namespace Data {

using namespace Components;

// Changes the copy where it lies: a list that is copied once more asks for memory once more.
struct PayloadCloner::ClonePayloadsCopyProcessor final : Norvec::ICopyProcessor {
  explicit ClonePayloadsCopyProcessor(std::shared_ptr<Copied> pairs) : copied(std::move(pairs)) {}

  void Copy(const void* original, Entity, Entity target, bool isEnabled) override {
    Norvec::typeOf<ClonePayloads>().Set(target, original, isEnabled);
    auto& copy = target.Get<ClonePayloads>();
    copy.damage = copied->CopyOf(copy.damage);
    for (Entity& clonee : copy.clonees) clonee = copied->CopyOf(clonee);
  }

  std::shared_ptr<Copied> copied;
};

Entity PayloadCloner::Copied::CopyOf(Entity original) const {
  const auto found = std::find(originals.begin(), originals.end(), original);
  return found == originals.end() ? original : copies[found - originals.begin()];
}

PayloadCloner::PayloadCloner()
    : _copied(std::make_shared<Copied>()),
      _clonesCopyProcessor(std::make_shared<ClonePayloadsCopyProcessor>(_copied)) {}

Entity PayloadCloner::Clone(Norvec::World& world, Entity ePayloadContainer,
                            const Norvec::EntityMultiMap<Payload>& payloadsMap) {
  const Entity copy = world.CreateEntity();
  Clone(ePayloadContainer, copy);
  Clone(world, copy, payloadsMap[{ePayloadContainer}]);
  return copy;
}

void PayloadCloner::Clone(Norvec::World& world, Entity eCopyContainer, std::span<const Entity> payloads) {
  if (payloads.empty()) return;
  struct Forget {
    Copied& copied;
    ~Forget() { copied.originals.clear(), copied.copies.clear(); }
  } const forget{*_copied};
  auto& [originals, copies] = *_copied;
  world.Pool(Norvec::typeOf<ClonePayloads>()).copyProcessor = _clonesCopyProcessor;
  originals.assign(payloads.begin(), payloads.end());
  // All copies are there before the first component is copied, so that components can name them.
  for (const Entity original : originals) {
    copies.push_back(world.CreateEntity());
    if (!original.IsEnabled()) copies.back().Disable();
  }
  for (size_t i = 0; i < originals.size(); ++i) {
    Norvec::assemble(copies[i], [&](Entity copy) {
      Clone(originals[i], copy);
      copy.Set(Payload{eCopyContainer});
    });
  }
}

Entity PayloadCloner::CloneWithinSameContainer(Entity ePayload) { return ePayload.CopyTo(*ePayload.GetWorld(), *this); }

void WaitingInteractionCopyProcessor::PostProcessing(Entity eSource, Entity eTarget, bool isEnabled) {
  if (isEnabled) eTarget.GetWorld()->Publish(Messages::WaitingSameAsMessage{eSource, eTarget});
}

}  // namespace Data
