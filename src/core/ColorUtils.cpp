/*
 * Looks a palette colour up by the name of its entry.
 */
#include "core/ColorUtils.h"

#include "core/EnumUtils.h"
#include "engine/canvas/Palette.h"

namespace Core {

Color ColorUtils::ToColor(Global::ColorEntry entry) { return Engine::Palette::colour(ToString(entry)); }

}  // namespace Core
