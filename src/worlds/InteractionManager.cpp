#include "worlds/InteractionManager.h"

#include "data/EntityExtensions.h"
#include "ecs/Assembly.h"
#include "engine/Log.h"

namespace Managers {

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;

static constexpr int CUSTOM_ID = -1;  // of waits that end only by a message for their awaiter

// A record or wait is only saved if the entity that it is about is saved.
static void keepOutOfSavesWith(Entity subject, Entity note) {
  if (subject.Has<DontSerialize>()) note.Set<DontSerialize>();
}

InteractionManager::InteractionManager(Norvec::World& world)
    : _world(world),
      _recorder(world.Get<Norvec::RecordManager>()),
      _waitsByAwaiter(world.GetEntities().With<InteractionStep, Id>().Without<Disposing>().AsMultiMap<Awaiter>()),
      _waitsById(world.GetEntities().With<InteractionStep, Awaiter>().Without<Disposing>().AsMultiMap<Id>()),
      _records(world.GetEntities().With<InteractionStep>().Without<Awaiter, Disposing>().AsMultiMap<Id>()) {
  using enum InteractionStep;
  On<StartedMessage>([this](const auto& m) { Start(m.interactor); });
  On<TriggeredMessage>([this](const auto& m) { Trigger(m.interactor); });
  On<FinishedMessage>([this](const auto& m) { Finish(m.interactor, false); });
  On<AbortedMessage>([this](const auto& m) { Finish(m.interactor, true); });
  On<WaitingMessage>([this](const auto& m) { Wait(m); });
  On<WaitingSameAsMessage>([this](const auto& m) { WaitSameAs(m); });
  On<TriggerForMessage>(
      [this](const auto& m) { ReleaseAwaiter(Interacted, m.awaiter, m.onlyCustomInteractions, false); });
  On<FinishForMessage>([this](const auto& m) { ReleaseAwaiter(Finished, m.awaiter, m.onlyCustomInteractions, false); });
  On<AbortForMessage>([this](const auto& m) { ReleaseAwaiter(Finished, m.awaiter, m.onlyCustomInteractions, true); });

  if (FindRecord(CUSTOM_ID)) return;
  const Entity custom = _world.CreateEntity();
  custom.Set(Started);
  custom.Set(CUSTOM_ID);
}

Entity InteractionManager::FindRecord(int id) const {
  const auto records = (*_records)[id];
  return records.empty() ? Entity() : records[0];
}

void InteractionManager::Start(Entity interactor) {
  if (!interactor.IsEnabled<Interactor>()) return;
  if (interactor.IsEnabled<Interaction>()) Finish(interactor, true);
  const Interaction interaction = Interaction::Next();
  interactor.Set(interaction);
  const Entity record = _world.CreateEntity();
  record.Set(interactor.IsEnabled<Interacted>() ? InteractionStep::Interacted : InteractionStep::Started);
  record.Set(interaction.id.Get());
  keepOutOfSavesWith(interactor, record);
}

void InteractionManager::Trigger(Entity interactor) {
  if (!interactor.Has<Interaction>()) return;
  const int id = interactor.Get<Interaction>().id;
  _recorder.Record(interactor).Set<Interacted>();
  const Entity record = FindRecord(id);
  if (record && record.Get<InteractionStep>() == InteractionStep::Started) {
    record.Set(InteractionStep::Interacted);
  } else {
    Engine::Log::error("{} published TriggerMessage, but it wasn't started or is aborted", GetName(interactor));
  }
  Release(InteractionStep::Interacted, id, false);
  _recorder.Execute();
}

void InteractionManager::Finish(Entity interactor, bool aborted) {
  if (!interactor.Has<Interaction>()) return;
  const int id = interactor.Get<Interaction>().id;
  if (const Entity record = FindRecord(id)) record.Set<Disposing>();
  const auto record = _recorder.Record(interactor).Remove<Interaction>();
  if (interactor.Has<Interacted>()) record.Disable<Interacted>();
  Release(InteractionStep::Finished, id, aborted);
  _recorder.Execute();
}

void InteractionManager::EndWaiting(Entity awaiter) {
  awaiter.Disable<WaitingInteraction>();
  _world.Publish(WaitingFinishedMessage{awaiter});
}

void InteractionManager::Release(InteractionStep step, int id, bool aborted) {
  for (const Entity wait : copyOf((*_waitsById)[id])) {
    if (!wait.IsAlive() || wait.Get<InteractionStep>() > step) continue;
    const Entity awaiter = wait.Get<Awaiter>().value;
    wait.Set<Disposing>();
    if (!awaiter.IsEnabled<WaitingInteraction>()) continue;
    if (aborted && awaiter.Get<WaitingInteraction>().onAbort == AbortBehaviour::Dispose) {
      awaiter.Set<Disposing>();
    } else if (!_waitsByAwaiter->ContainsKey({awaiter})) {
      EndWaiting(awaiter);
    }
  }
}

void InteractionManager::ReleaseAwaiter(InteractionStep step, Entity awaiter, bool onlyCustom, bool aborted) {
  bool isFree = awaiter.IsEnabled<WaitingInteraction>();
  bool released = false;
  for (const Entity wait : copyOf((*_waitsByAwaiter)[{awaiter}])) {
    const bool isMeant = wait.Get<InteractionStep>() <= step && (!onlyCustom || wait.Get<Id>() == CUSTOM_ID);
    if (isMeant) wait.Set<Disposing>();
    released |= isMeant;
    isFree &= isMeant;
  }
  if (aborted && awaiter.IsAlive()) {
    const auto* waiting = awaiter.TryGet<WaitingInteraction>();
    if (waiting && waiting->onAbort == AbortBehaviour::Dispose) awaiter.Set<Disposing>();
    EndWaiting(awaiter);
  } else if (isFree) {
    EndWaiting(awaiter);
  }
  if (released || isFree || aborted) _recorder.Execute();
}

void InteractionManager::AddWait(Entity awaiter, InteractionStep step, int id) {
  if (step != InteractionStep::Interacted && step != InteractionStep::Finished)
    throw Engine::NotImplementedError("Only the steps Interacted and Finished can be waited for");
  const Entity record = FindRecord(id);
  if (record && record.Get<InteractionStep>() < step) {
    Norvec::assemble(_world.CreateEntity(), [&](Entity wait) {
      wait.Set(Awaiter{awaiter});
      wait.Set(step);
      wait.Set(id);
      keepOutOfSavesWith(awaiter, wait);
    });
  } else if (!_waitsByAwaiter->ContainsKey({awaiter})) {
    EndWaiting(awaiter);
  }
}

void InteractionManager::Wait(const WaitingMessage& message) {
  const Entity awaiter = message.awaiter;
  if (message.IsCustom()) {
    if (!awaiter.Has<WaitingInteraction>()) awaiter.Set(WaitingInteraction{AbortBehaviour::Dispose});
    awaiter.Enable<WaitingInteraction>();
    AddWait(awaiter, message.interactionStep, CUSTOM_ID);
    return;
  }
  if (!message.interactor.Has<Interaction>() || !awaiter.Has<WaitingInteraction>()) {
    _world.Publish(WaitingFinishedMessage{awaiter});
    return;
  }
  awaiter.Enable<WaitingInteraction>();
  AddWait(awaiter, message.interactionStep, message.interactor.Get<Interaction>().id);
}

void InteractionManager::WaitSameAs(const WaitingSameAsMessage& message) {
  const Entity awaiter = message.awaiter;
  if (!message.referenceAwaiter.IsEnabled<WaitingInteraction>() || !awaiter.Has<WaitingInteraction>()) {
    _world.Publish(WaitingFinishedMessage{awaiter});
    return;
  }
  awaiter.Enable<WaitingInteraction>();
  for (const Entity wait : copyOf((*_waitsByAwaiter)[{message.referenceAwaiter}]))
    AddWait(awaiter, wait.Get<InteractionStep>(), wait.Get<Id>());
}

}  // namespace Managers
