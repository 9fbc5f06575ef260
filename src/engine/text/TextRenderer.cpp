#include "engine/text/TextRenderer.h"

namespace Engine {

const TextLayout& TextRenderer::GetLayout() const {
  if (!_shown || std::tie(text, font, size, anchor, area) != *_shown) {
    _shown.emplace(text, font, size, anchor, area);
    _layout.Arrange(text, {.font = font, .size = size, .anchor = anchor, .wraps = area.x > 0}, {area * -0.5f, area});
  }
  return _layout;
}

Bounds TextRenderer::GetBounds() const {
  glm::vec4 reach(0);  // left, bottom, right, top
  if (font) {
    for (const TextLayout::Character& letter : GetLayout().GetCharacters()) {
      reach = {glm::min(reach.x, letter.left), glm::min(reach.y, letter.descender), glm::max(reach.z, letter.right),
               glm::max(reach.w, letter.ascender)};
    }
  }
  return Bounds::Of({reach.x, reach.y, reach.z - reach.x, reach.w - reach.y}, GetTransform().GetMatrix());
}

void TextRenderer::Draw(Painter& painter) const {
  if (font) GetLayout().Draw(painter, {.place = GetTransform().GetMatrix(), .colour = colour});
}

}  // namespace Engine
