#pragma once
// Colours, and those of the interface's palette by their numbers.

#include <glm/vec4.hpp>

#include "core/Global.h"

namespace Core {

using Color = glm::vec4;  // red, green, blue, alpha, from 0 to 1

namespace ColorUtils {

inline Color Clear(const Color& color) { return {color.r, color.g, color.b, 0}; }
inline Color Opaque(const Color& color) { return {color.r, color.g, color.b, 1}; }
// As the palette's current theme has it.
Color ToColor(Global::ColorEntry entry);

}  // namespace ColorUtils

}  // namespace Core
