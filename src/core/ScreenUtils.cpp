/*
 * Works on rectangles given as left, bottom, width and height in pixels: one function trims a
 * strip off, the other turns the rest into margins.
 */
#include "core/ScreenUtils.h"

namespace Core {

using Engine::ScreenOrientation;

glm::ivec4 ScreenUtils::SafeAreaWithIndent(const glm::ivec4& safeArea, ScreenOrientation orientation) {
  constexpr int indent = 50;
  glm::ivec4 area = safeArea;
  if (orientation == ScreenOrientation::Portrait) area.w -= indent;
  if (orientation == ScreenOrientation::LandscapeLeft) area.z -= indent;
  // Moving the left edge by 50 and narrowing by 50 keeps the right edge in place.
  if (orientation == ScreenOrientation::LandscapeRight) area += glm::ivec4(indent, 0, -indent, 0);
  return area;
}

ScreenUtils::Insets ScreenUtils::RelativeSafeArea(const glm::ivec4& safeArea) {
  const glm::vec2 screen(Engine::Screen::size());
  const glm::vec2 corner(safeArea.x, safeArea.y), size(safeArea.z, safeArea.w);
  // An area from 100 to 950 on a width of 1000 leaves 0.1 and 0.05.
  return {corner / screen, 1.f - (corner + size) / screen};
}

}  // namespace Core
