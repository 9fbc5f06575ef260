#pragma once
// Shows what a camera sees that draws into a picture of its own.
//
//   "CameraPicture": { "camera": "@booth/camera" }

#include "engine/canvas/Graphic.h"
#include "engine/draw/Camera.h"

namespace Engine {

class CameraPicture final : public Graphic {
 public:
  void SetCamera(Camera* value) { camera = value; }
  void Draw(Painter& painter, const Painter::Look& look) const override;

 private:
  OptionalRef<Camera> camera;
  EDITOR(CameraPicture, Graphic, camera)
};

}  // namespace Engine
