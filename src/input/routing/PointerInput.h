#pragma once
// Hands out what the pointer does to the components of Pointer.h, and gives the game's cursor its look. One stands in
// the game's scene.

#include "data/Messages.h"
#include "ecs/EntityContainers.h"
#include "engine/canvas/Selectable.h"
#include "engine/shape/Collider2D.h"
#include "input/routing/Pointer.h"

namespace ScenoComponents {

using Engine::Ref;

class PointerInput final : public Engine::Component {
 public:
  static inline InputState state;
  // What controls pass on when keys or pads press them, known by its address.
  static inline const Engine::PointerEvent dummyEvent;

  void Start() override;
  void OnDestroy() override;
  void Update() override;
  void OnApplicationFocus(bool hasFocus) override;

 private:
  using Hovered = std::vector<Ref<IHoverHandler>>;

  // What the buttons do in this frame.
  struct Buttons {
    bool leftDown = false, leftUp = false, rightDown = false, rightUp = false;
  };

  void WatchInput(Norvec::World* input);
  void ReadState();
  CursorType Point();
  Buttons ReadButtons(Engine::Selectable* control);
  void FindConsumers(const Engine::SceneObject* under);
  void OfferToConsumers(const Engine::SceneObject* under, const Buttons& buttons, bool isOverControl);
  // True: nobody further back hears of anything.
  bool Offer(IInputConsumer& consumer, const Buttons& buttons);
  bool OfferLeft(IInputConsumer& consumer, const Buttons& buttons);
  bool OfferRight(IInputConsumer& consumer, const Buttons& buttons);
  bool Drop(IInputConsumer& consumer);
  void EndPress(const Buttons& buttons);
  void CancelPress();
  void InterruptDrag();
  void TellExits();
  void TellEnters();
  void TellOver();
  bool IsOnTop(const IHoverHandler& handler) const;
  void UpdateCursor(CursorType type);

  Norvec::World* _input = nullptr;
  std::unique_ptr<Norvec::EntitySet> _cursors;
  Norvec::Subscription _worldSub, _deviceSub;

  bool _deviceHasPointer = true;
  bool _pressedLeft = false, _pressedRight = false;
  Ref<Engine::Selectable> _uiCaptured;          // the control that took the left press
  Hovered _hovered, _oldHovered;                // in this frame and in the last, the uppermost first
  Hovered _exclusive;                           // the last one is entered, the others wait below it
  std::vector<Ref<IInputConsumer>> _consumers;  // keeps its memory

  EDITOR(PointerInput, Component)
};

}  // namespace ScenoComponents
