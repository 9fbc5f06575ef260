#pragma once
// Keeps the books of a run's interactions: which ones run and how far they are, and who waits for which step. An
// awaiter is released with WaitingFinishedMessage when nothing is left to wait for. It is made right after a run's
// world and disposed before it; records and waits are entities, so they are saved with the run.

#include "data/Interactions.h"
#include "ecs/EntityContainers.h"
#include "ecs/RecordManager.h"

namespace Managers {

using Data::Entity;
using Global::InteractionStep;

// A manager that lives as long as a run.
class IEcsManager {
 public:
  virtual ~IEcsManager() = default;
};

class InteractionManager final : public IEcsManager {
 public:
  explicit InteractionManager(Norvec::World& world);

 private:
  // A record is an entity with a step and the interaction's id; a wait has an Awaiter too.
  using Id = int32_t;

  template <class M, class Handler>
  void On(Handler handler) {
    _subscriptions.push_back(_world.Subscribe<M>(std::move(handler)));
  }

  void Start(Entity interactor);
  void Trigger(Entity interactor);
  void Finish(Entity interactor, bool aborted);
  void Wait(const Data::Messages::WaitingMessage& message);
  void WaitSameAs(const Data::Messages::WaitingSameAsMessage& message);
  // Releases the waits for an interaction up to a step.
  void Release(InteractionStep step, int id, bool aborted);
  void ReleaseAwaiter(InteractionStep step, Entity awaiter, bool onlyCustom, bool aborted);
  void AddWait(Entity awaiter, InteractionStep step, int id);
  void EndWaiting(Entity awaiter);
  Entity FindRecord(int id) const;

  Norvec::World& _world;
  Norvec::RecordManager& _recorder;
  std::unique_ptr<Norvec::EntityMultiMap<Data::Components::Awaiter>> _waitsByAwaiter;
  std::unique_ptr<Norvec::EntityMultiMap<Id>> _waitsById;
  std::unique_ptr<Norvec::EntityMultiMap<Id>> _records;  // of interactions that are not finished
  std::vector<Engine::Subscription> _subscriptions;
};

}  // namespace Managers
