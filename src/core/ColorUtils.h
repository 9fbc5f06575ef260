#pragma once
// Colours, and the interface's palette.

#include <map>

#include <glm/vec4.hpp>

#include "core/Global.h"

namespace Core {

using Color = glm::vec4;  // red, green, blue, alpha, from 0 to 1

// content/Settings/Palette.json
using Palette = std::map<Global::ColorEntry, Color>;

namespace ColorUtils {

inline Color Clear(const Color& color) { return {color.r, color.g, color.b, 0}; }
inline Color Opaque(const Color& color) { return {color.r, color.g, color.b, 1}; }
// As the palette has it; white for what it lacks.
Color ToColor(Global::ColorEntry entry);

}  // namespace ColorUtils

}  // namespace Core
