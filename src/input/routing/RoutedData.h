#pragma once
// What travels through a screen's tree of contexts (UIContext.h).

#include "core/EnumExtensions.h"
#include "engine/scene/SceneObject.h"
#include "input/routing/IComponent.h"

namespace InputRouting {

using Engine::OptionalRef;
using Engine::Ref;
using Engine::SceneObject;
using Global::Input::Device;

// A key or pad button went down or up.
struct InputData {
  enum State { Pressed, Released };

  int32_t actionId;
  State state;
};
// The object that this is sent to is pressed or let go, whatever the key was and wherever the selection is.
struct PressData {
  InputData::State state;
};

// The player uses another device, or points at things no longer or again (InputSourceComponent).
struct SourceChangedData {
  Device device;
  bool hasPointer = Core::EnumExtensions::HasPointer(device);

  bool operator==(const SourceChangedData&) const = default;
};

// The selection moves to an object.
struct BecomeActiveData {
  Ref<SceneObject> applicant;
  Ref<SceneObject> sender;  // what was selected before, where a context says so
};

// An object joined a context or left it.
struct HierarchyChangedData {
  enum State { Added, Removed };
  static constexpr bool isForFew = true;

  State state;
  Ref<SceneObject> registree;
  bool forcedTriggering = false;  // it may be inactive
};

// Another screen covers this one, or no longer does; it has opened, or is about to close.
ENUM(ScreenActivation, Blocked, Unblocked, AfterActivation, BeforeDeactivation)
struct ScreenActivationData {
  ScreenActivation action;
};

// A step from the selected element to its neighbour.
struct NavigationData {
  Global::NavigationDirection direction;
};

// From now on the input of an object comes through a router, or again by itself.
struct RouteData {
  IDataRouter<InputData>* router;
};
// What was pressed on that object, or with none on all of them, is let go without effect.
struct ResetStateData {
  Ref<SceneObject> applicant;
};
// Controls can be used while all of their bits are on.
struct InteractableBitsData {
  Global::UI::InteractableBits bits;
  bool enabled;
};

// How a router passes on what it makes of a datum: to its own object, to the whole tree, or to its context.
ENUM(PublishMode, None, PublishLocal, PublishUp, PublishDown)

// The actions that controls answer; the numbers are those of the input map.
ENUM(InteractionCommands, InteractUp = 18, InteractDown, InteractLeft, InteractRight, InteractNext, InteractPrevious,
     Interact, Cancel, CustomInteract1, CustomInteract2, Option1, Option2, InteractLeft2 = 39, InteractRight2,
     InteractLeft3, InteractRight3, AutoAim, InteractUp2, InteractDown2, InteractUp3, InteractDown3)
// What a control is bound to.
struct ActionData {
  InteractionCommands command = InteractionCommands::Interact;
  bool longPress = false;
  bool disabled = false;

  bool operator==(const ActionData&) const = default;
};

}  // namespace InputRouting
