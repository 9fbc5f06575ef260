#pragma once
// Anything that a canvas shows: it fills the rectangle of its object.

#include "engine/canvas/Rect.h"
#include "engine/draw/Painter.h"

namespace Engine {

class Graphic : public Component {
 public:
  glm::vec4 colour{1};
  // Whether the pointer meets it, and how much smaller than its rectangle it then is: left, bottom, right, top.
  bool raycastTarget = true;
  glm::vec4 raycastPadding{0};
  // Shows a picture's brightness in the colours of a strip, as far as the amount says.
  const Texture* gradientMap = nullptr;
  float gradientAmount = 0;
  // The same by a palette of 256; see Painter.h.
  const Texture* palette = nullptr;
  // What its control makes of its colour.
  glm::vec4 tint{1};

  Rect& GetRect() const { return *_rect; }
  bool IsHit(glm::vec2 screenPoint) const;
  // Draws itself into its area. The look leads from the rectangle's lower left corner to the screen.
  virtual void Draw(Painter& painter, const Painter::Look& look) const = 0;

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Rect> _rect;
  EDITOR(Graphic, Component, colour, raycastTarget, raycastPadding, gradientMap, gradientAmount, palette)
};

}  // namespace Engine
