#pragma once
// Steers by touch: a finger in its rectangle is a stick, whose rest is where the finger landed, or lay when the stick
// became free. The ring and knob show there as long as the finger stays, and follow one that leaves the ring.

#include "engine/canvas/Image.h"
#include "engine/canvas/Rect.h"
#include "engine/device/Devices.h"

namespace InputRouting {

class TouchStick final : public Engine::Component {
 public:
  void Start() override;
  void Update() override;
  void OnDisable() override;

 private:
  void Follow(const Engine::Touch& touch);
  void Release();
  void Rest();
  bool Holds(const Engine::Touch& touch) const;
  bool IsMine(const Engine::Touch& touch) const;

  bool _isLook = false;  // else it moves
  float _radius = 40;    // of the whole way, in interface pixels
  Engine::Ref<Engine::Rect> _ring, _knob;

  std::optional<int64_t> _finger;
  glm::vec2 _landed{0};  // screen pixels; another touch may have the same number
  glm::vec2 _rest{0};

  EDITOR(TouchStick, Component, _isLook, _radius, _ring, _knob)
};

}  // namespace InputRouting
