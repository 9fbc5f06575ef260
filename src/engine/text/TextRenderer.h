#pragma once
// A text in the world, around the object's place.

#include "engine/draw/Renderer.h"
#include "engine/text/TextLayout.h"

namespace Engine {

class TextRenderer : public Renderer {
 public:
  std::string text;
  const Font* font = nullptr;
  float size = 16;
  glm::vec4 colour{1};
  TextAnchor anchor = TextAnchor::MiddleCenter;
  glm::vec2 area{0};  // its middle is the object's place; lines are wrapped to its width, unless that is 0

  const TextLayout& GetLayout() const;
  Bounds GetBounds() const override;
  void Draw(Painter& painter) const override;

  EDITOR(TextRenderer, Renderer, text, font, size, colour, anchor, area)

 private:
  using Shown = std::tuple<std::string, const Font*, float, TextAnchor, glm::vec2>;
  mutable std::optional<Shown> _shown;  // what the layout was made of
  mutable TextLayout _layout;
};

}  // namespace Engine
