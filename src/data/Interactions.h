#pragma once
// An interaction is something that an entity does over time (a cast, an attack, a line of dialogue) and that others may
// wait for. The interaction manager keeps the books; these are the components and messages it works with.

#include "data/Markers.h"

namespace Data {

ENUM(AbortBehaviour, None, Dispose)  // what becomes of an awaiter when what it waits for is aborted

// clang-format off
namespace Components::Interactions {

struct Interaction {  // enabled while it runs
  ECS(512, 4096) SAVED(Map) NumInt id;

  static Interaction Next();            // with the next id; ids start at 1
  static void ContinueAfter(int id);    // later ids follow this one
  void AfterReading() { ContinueAfter(id); }
};
struct Interactor         { ECS(1024, 4096) bool abortOnDispose = true; };  // else its interaction counts as finished
struct Interacted         { ECS(1, 4096) };
struct WaitingInteraction { ECS(2048, 4096) SAVED(Map) AbortBehaviour onAbort{}; };  // enabled while it waits

}  // namespace Components::Interactions

namespace Messages {
namespace Interactions {

struct StartedMessage   { Entity interactor; };
struct TriggeredMessage { Entity interactor; };
struct FinishedMessage  { Entity interactor; };
struct AbortedMessage   { Entity interactor; };
struct WaitingMessage   {
  Entity interactor, awaiter; InteractionStep interactionStep{};
  bool IsCustom() const { return !interactor; }  // ends only by a message for the awaiter
};
struct WaitingSameAsMessage   { Entity referenceAwaiter, awaiter; };
struct TriggerForMessage      { Entity awaiter; bool onlyCustomInteractions{}; };
struct FinishForMessage       { Entity awaiter; bool onlyCustomInteractions{}; };
struct AbortForMessage        { Entity awaiter; bool onlyCustomInteractions{}; };
struct WaitingFinishedMessage { Entity awaiter; };

}  // namespace Interactions
using namespace Interactions;
}  // namespace Messages
// clang-format on

}  // namespace Data
