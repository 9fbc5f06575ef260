#include "engine/canvas/CameraPicture.h"

namespace Engine {

void CameraPicture::Draw(Painter& painter, const Painter::Look& look) const {
  const RenderTexture* picture = camera ? camera->GetTexture() : nullptr;
  if (picture) painter.Draw(*picture, {0, 0, GetRect().GetSize()}, look);
}

}  // namespace Engine
