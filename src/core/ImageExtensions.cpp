/*
 * Pins the rectangle's anchors to one point, then sizes it in canvas units and turns the pixel
 * pivot into fractions.
 */
#include "core/ImageExtensions.h"

namespace Core::ImageExtensions {

void ApplyPivots(const Engine::Image& image, const Engine::Sprite& sprite) {
  Engine::Rect& rect = image.GetRect();
  const glm::vec2 size(sprite.size);
  rect.SetAnchorMax(rect.GetAnchorMin());
  rect.SetSizeDelta(size / image.GetPixelsPerUnit());
  rect.SetPivot(sprite.pivot / size);
}

}  // namespace Core::ImageExtensions
