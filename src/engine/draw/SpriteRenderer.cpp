#include "engine/draw/SpriteRenderer.h"

namespace Engine {
namespace {

std::vector<SpriteMask*> masks;

}  // namespace

glm::vec2 SpriteRenderer::GetSize() const {
  if (drawMode != SpriteDrawMode::Simple && size != glm::vec2(0)) return size;
  return sprite ? glm::vec2(sprite->size) : glm::vec2(0);
}

Bounds SpriteRenderer::GetBounds() const {
  if (!sprite) return {GetTransform().GetPosition(), GetTransform().GetPosition()};
  const glm::vec2 length = GetSize();
  glm::vec2 low = -sprite->pivot / glm::vec2(sprite->size) * length;
  if (flipX) low.x = -low.x - length.x;
  if (flipY) low.y = -low.y - length.y;
  return Bounds::Of({low, length}, GetTransform().GetMatrix());
}

void SpriteRenderer::Draw(Painter& painter) const {
  if (!sprite || colour.a <= 0) return;
  painter.Draw(*sprite, {.place = GetTransform().GetMatrix(),
                         .colour = colour,
                         .recolouring = {gradientMap, Recolouring::Kind::GradientMap, gradientAmount},
                         .mode = drawMode,
                         .size = GetSize(),
                         .flip = {flipX, flipY}});
}

void SpriteMask::OnEnable() { masks.push_back(this); }
void SpriteMask::OnDisable() { std::erase(masks, this); }
std::span<SpriteMask* const> SpriteMask::GetEnabled() { return masks; }

}  // namespace Engine
