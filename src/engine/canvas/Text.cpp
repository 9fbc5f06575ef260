#include "engine/canvas/Text.h"

#include "engine/scene/Needs.h"

namespace Engine {

static const Engine::Needs::Of<Text> needsOfText([](const Engine::Needs& needs) { needs.Fields({"font"}); });

void Text::SetText(std::string_view value) {
  if (text == value) return;
  text = value;
  Tell();
}

void Text::Tell() {
  _room = glm::vec2(-1);
  Layout::onChanged(GetObject());
}

TextStyle Text::GetStyle() const {
  return {.font = font,
          .size = size,
          .anchor = alignment,
          .wraps = wraps,
          .isPaged = isPaged,
          .isRich = isRich,
          .lineSpacing = lineSpacing,
          .outline = outline};
}

const TextLayout& Text::GetLayout() const {
  const glm::vec2 room = Rect::Of(&GetObject())->GetSize();
  if (font && std::exchange(_room, room) != room) {
    const glm::vec2 around(margins.x + margins.z, margins.y + margins.w);
    _layout.Arrange(text, GetStyle(), {margins.x, margins.y, max(room - around, glm::vec2(0))});
  }
  return _layout;
}

float Text::GetHeight(float width) const {
  TextStyle style = GetStyle();
  style.isPaged = false;
  const float room = std::max(width - margins.x - margins.z, 1.f);
  return (text.empty() ? 0 : TextLayout::Measure(text, style, room).y) + margins.y + margins.w;
}

// A text can be narrower than it likes, but not lower: how high it is follows from the width it got.
Extent Text::GetExtent(int axis) const {
  if (!font) return {};
  if (axis == 0) {
    const float width = TextLayout::Measure(text, GetStyle()).x + margins.x + margins.z;
    return {wraps ? 0 : width, width};
  }
  const float height = GetHeight(Rect::Of(&GetObject())->GetSize().x);
  return {height, height};
}

void Text::Draw(Painter& painter, const Painter::Look& look) const { GetLayout().Draw(painter, look, _page); }

}  // namespace Engine
