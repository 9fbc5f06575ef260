#pragma once
// How components take part in what the mouse and fingers do beyond the controls of the toolkit: hovering, clicks beside
// a panel, dragging. Each implements the contracts it needs. PointerInput asks once a frame those on the graphic under
// a pointer and on the objects above that, and then, the uppermost first, those that have a 2D collider there, in
// screen pixels. Where a control that can be used lies under the pointer, only those hear of it that override it.

#include <memory>

#include "core/Global.h"
#include "engine/Event.h"
#include "engine/scene/Ref.h"

namespace InputRouting {

using Global::UI::CursorType;

class IInputConsumer;
class IDragInfo;

// Of one pointer; kept from frame to frame.
struct InputState {
  int64_t pointer = -1;  // as in Engine::PointerEvent
  bool ctrl = false, alt = false, shift = false;
  glm::vec2 place{0};             // on the screen, in pixels
  glm::vec2 viewportMousePos{0};  // from 0 to 1
  glm::vec2 worldMousePos{0};
  glm::vec2 cursorPos{0};                // in interface pixels, from the screen's centre
  Engine::Ref<IInputConsumer> captured;  // who took the press that is held
  std::shared_ptr<IDragInfo> dragInfo;   // none while nothing is dragged
  // To be set by whoever explains to the pointer what it is over: a finger that was held to read presses nothing when
  // it is lifted, unless it is on a control that has to be held.
  bool isReading = false;
};

class IInputConsumer {
 public:
  virtual ~IInputConsumer() = default;
  virtual bool OverridesUI() const { return false; }
};

// Counts as hovered while the pointer is over it.
class IHoverHandler : public virtual IInputConsumer {};

// Lies over the run, and leaves it to fingers to steer all the same.
class ISteeringGround : public virtual IInputConsumer {
 public:
  virtual bool LetsSteer() const = 0;
};

class ICursorProvider : public virtual IHoverHandler {
 public:
  virtual CursorType GetCursor() const = 0;  // None: no wish
};

class IOverHandler : public virtual IHoverHandler {
 public:
  virtual bool OnOver(InputState& state) = 0;  // every frame; true: nobody behind it hears of it
};

// Of several exclusive ones that lie on each other, only the uppermost is entered; the next one when it is left.
class IEnterExitHandler : public virtual IHoverHandler {
 public:
  virtual bool IsExclusive() const = 0;
};
class IEnterHandler : public virtual IEnterExitHandler {
 public:
  virtual void OnEnter(InputState& state) = 0;
};
class IExitHandler : public virtual IEnterExitHandler {
 public:
  virtual void OnExit(InputState& state) = 0;
};

// True takes the press and what follows of it.
class ILeftDownHandler : public virtual IInputConsumer {
 public:
  virtual bool OnLeftDown(InputState& state) = 0;
};
// Released over the object that took the press. True: nobody else hears of it.
class ILeftClickHandler : public virtual ILeftDownHandler {
 public:
  virtual bool OnLeftClick(InputState& state) = 0;
};
class IRightDownHandler : public virtual IInputConsumer {
 public:
  virtual bool OnRightDown(InputState& state) = 0;
};
class IRightClickHandler : public virtual IRightDownHandler {
 public:
  virtual bool OnRightClick(InputState& state) = 0;
};

// --- Dragging

class IDropHandler : public virtual IInputConsumer {};

// What shows a drag.
class IDragVisualizer {
 public:
  virtual ~IDragVisualizer() = default;
  virtual void Drag(InputState& state) = 0;
  virtual void Stop() = 0;
};

// A drag from its press to its end.
class IDragInfo {
 public:
  virtual ~IDragInfo() = default;
  virtual void Init(InputState& state) = 0;
  virtual bool HasStarted(InputState& state) = 0;
  virtual void Drag(InputState& state) = 0;
  virtual bool Drop(IDropHandler& target, InputState& state) = 0;  // true: it has its place
  virtual void Interrupt() = 0;
  Engine::Event<> OnInterrupt;
};

class IDragHandler : public virtual ILeftDownHandler {
 public:
  virtual std::shared_ptr<IDragInfo> GetInfo() = 0;
  virtual IDragVisualizer* Begin() = 0;
  virtual void End() = 0;
  virtual void Interrupt() = 0;
};

}  // namespace InputRouting
