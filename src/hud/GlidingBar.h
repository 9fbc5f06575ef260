#pragma once
// Lets the image on its object, one of the kind "Filled", run to a new length in a moment.

#include "engine/canvas/Image.h"

namespace Hud {

class GlidingBar final : public Engine::Component {
 public:
  void Set(float part);  // from 0 to 1, at once
  void MoveTo(float part);

  void Awake() override { _image = &GetComponent<Engine::Image>(); }
  void Update() override;

 private:
  float _speed = 18;  // shares of the way that is left, a second
  float _end = 0;
  Engine::Ref<Engine::Image> _image;
  EDITOR(GlidingBar, Component, _speed)
};

}  // namespace Hud
