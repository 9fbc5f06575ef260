#include "core/ColorUtils.h"

#include "engine/scene/Record.h"

namespace Core {

Color ColorUtils::ToColor(Global::ColorEntry entry) {
  static const Palette& palette = Engine::Assets::load<Engine::Record<Palette>>("Settings/Palette")->value;
  const auto found = palette.find(entry);
  return found == palette.end() ? Color(1) : found->second;
}

}  // namespace Core
