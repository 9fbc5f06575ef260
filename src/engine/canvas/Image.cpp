#include "engine/canvas/Image.h"

namespace Engine {

void Image::SetSprite(const Sprite* value) {
  if (std::exchange(sprite, value) != value) Layout::onChanged(GetObject());
}

void Image::SetNativeSize() {
  if (sprite) Rect::Of(&GetObject())->SetSize(glm::vec2(sprite->size) / pixelsPerUnit);
}

// Sprites with borders can shrink to these.
Extent Image::GetExtent(int axis) const {
  if (!sprite) return {};
  const glm::vec4& border = sprite->border;
  const bool isCut = kind == ImageKind::Sliced || kind == ImageKind::Tiled;
  const float length =
      isCut ? (axis == 0 ? border.x + border.z : border.y + border.w) : static_cast<float>(sprite->size[axis]);
  return {0, length / pixelsPerUnit};
}

void Image::Draw(Painter& painter, const Painter::Look& look) const {
  const glm::vec2 size = GetRect().GetSize();
  const Sprite* shown = GetShownSprite();

  if (kind == ImageKind::Filled) {
    const float part = glm::clamp(fillAmount, 0.f, 1.f);
    if (part == 0) return;
    const bool isAcross = fillFrom == FillFrom::Left || fillFrom == FillFrom::Right;
    const glm::vec2 shownPart = isAcross ? glm::vec2(part, 1) : glm::vec2(1, part);
    // Where the part begins, in parts of the whole from the lower left.
    const glm::vec2 start(fillFrom == FillFrom::Right ? 1 - part : 0, fillFrom == FillFrom::Top ? 1 - part : 0);
    const glm::vec4 area(start * size, shownPart * size);
    if (!shown) return painter.Fill(area, look);
    const glm::vec2 own(shown->size);
    const glm::vec2 corner = glm::vec2(shown->corner) + glm::vec2(start.x, 1 - start.y - shownPart.y) * own;
    return painter.Draw(*shown->texture, {corner, shownPart * own}, area, look);
  }

  if (!shown) return painter.Fill({0, 0, size}, look);
  if (kind == ImageKind::Simple) return painter.Draw(*shown->texture, {shown->corner, shown->size}, {0, 0, size}, look);
  // The painter puts sprites by their pivots, and cuts them in their own pixels.
  Painter::Look cut = look;
  cut.mode = kind == ImageKind::Sliced ? SpriteDrawMode::Sliced : SpriteDrawMode::Tiled;
  cut.size = size * pixelsPerUnit;
  cut.place[0] /= pixelsPerUnit;
  cut.place[1] /= pixelsPerUnit;
  cut.place = glm::translate(cut.place, glm::vec3(shown->pivot / glm::vec2(shown->size) * *cut.size, 0));
  painter.Draw(*shown, cut);
}

}  // namespace Engine
