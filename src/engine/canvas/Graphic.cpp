#include "engine/canvas/Graphic.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"

namespace Engine {

void Graphic::Awake() { _rect = &Rect::Ensure(GetObject()); }

void Graphic::OnEnable() {
  Canvas::onChanged(GetObject());
  Layout::onChanged(GetObject());
}

void Graphic::OnDisable() {
  Canvas::onChanged(GetObject());
  Layout::onChanged(GetObject());
}

// Most are upright, and hit or missed by their box.
bool Graphic::IsHit(glm::vec2 screenPoint) const {
  const glm::vec4 area = _rect->GetArea();
  const glm::mat4& place = GetTransform().GetMatrix();
  glm::vec2 point = screenPoint - glm::vec2(place[3]);
  if (place[0].y == 0 && place[1].x == 0) {
    if (place[0].x == 0 || place[1].y == 0) return false;
    point /= glm::vec2(place[0].x, place[1].y);
  } else {
    point = GetTransform().ToLocal({screenPoint, 0});
  }
  point -= glm::vec2(area);
  return point.x >= raycastPadding.x && point.y >= raycastPadding.y && point.x < area.z - raycastPadding.z &&
         point.y < area.w - raycastPadding.w;
}

}  // namespace Engine
