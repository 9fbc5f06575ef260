#pragma once
// Hands out what the mouse and each finger do to the components of Pointer.h, and gives the game's cursor its look. One
// stands in the game's scene.

#include "data/Messages.h"
#include "ecs/EntityContainers.h"
#include "input/routing/Hand.h"

namespace Engine {
struct Touch;
}

namespace ScenoComponents {

class PointerInput final : public Engine::Component {
 public:
  void Start() override;
  void OnDestroy() override;
  void Update() override;

 private:
  void WatchInput(Norvec::World* input);
  CursorType PointWithMouse();
  void PointWithFingers(std::span<const Engine::Touch> touches);
  Hand* Find(int64_t finger) const;
  void Lift(Hand& finger);
  void LeaveLingering();
  void CancelPresses();
  bool MayDrag(const Hand& hand) const;
  void UpdateCursor(CursorType type);

  std::unique_ptr<Norvec::EntitySet> _cursors;
  Norvec::Subscription _worldSub, _deviceSub;

  bool _deviceHasPointer = true;
  Hand _mouse{Engine::PointerEvent::mouse};
  std::vector<std::unique_ptr<Hand>> _fingers;
  // The finger that was lifted last. What it has touched explains itself until the next one lands.
  std::unique_ptr<Hand> _lingering;

  EDITOR(PointerInput, Component)
};

}  // namespace ScenoComponents
