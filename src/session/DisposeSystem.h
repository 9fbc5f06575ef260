#pragma once
// The way out of the game world. Whoever wants an entity gone marks it `Disposing`; this system, late in each fixed
// step, passes the mark on to what depends on it, lets views finish first, ends interactions, stops sounds, gives scene
// objects back, and disposes. Until then every component of a marked entity stays readable. A step marks what later
// steps of the same pass see, too. What fails while it is `Constructing` is marked, so that no step tries it again.

#include "data/Contracts.h"
#include "data/Markers.h"
#include "data/Projectiles.h"
#include "data/Systems.h"
#include "ecs/MessageQueue.h"

namespace Systems {

class DisposeSystem final : public ISystem {
 public:
  explicit DisposeSystem(World& world);
  void Run(float dt) override;

 private:
  template <class T>
  using ByLink = std::unique_ptr<EntityMultiMap<T>>;

  void MarkPreparations();
  void LetProjectilesFinish();
  void LetEffectsFinish();
  void MarkPayloads();
  void MarkContainer(Entity container);
  void ReleaseAwaiters();
  void EndInteractions();
  void MarkOwned();
  void MarkChildSkills(Entity skill);
  void AnchorRays();
  void InterruptCharge(Entity unit);
  void EndCharges();
  void EndInstantAttacks();
  void DisposeMarked();

  // Calls `visit` for each marked entity that has these components enabled, and was marked when the call began.
  template <class... T, class Visit>
  void ForEachMarked(Visit&& visit);

  World& _world;
  RecordManager& _recorder;
  MessageQueue _messageQueue;
  std::unique_ptr<EntitySet> _marked;
  ByLink<CreatedBy> _preparedRays, _preparedEffects;
  ByLink<Source> _preparing;  // the attacks themselves
  ByLink<PayloadContainer> _containers;
  EntityMultiMap<Payload>& _payloads;
  ByLink<Owner> _owned;
  ByLink<ChildSkill> _childSkills;
  ByLink<Ecs::Markable<Source, Ray>> _rays;
  Engine::Subscription _died, _bursts, _failures;
  std::vector<std::vector<Entity>> _walks;  // one a nested walk, reused
  size_t _depth = 0;
};

// When a whole world goes: stops every sound and gives every pooled scene object back.
void releaseExternals(World& world);

}  // namespace Systems
