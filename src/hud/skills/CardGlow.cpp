#include "hud/skills/CardGlow.h"

namespace Hud {

void CardGlow::SetLevel(int level) {
  _glow = level > 1 ? fmt::format("lvl{}-stuck-{}-idle", level - 1, _isCard ? "big" : "small") : "";
  if (IsPlaying("upgrade")) {
    SetNext(_glow);
  } else if (!IsPlaying(_glow)) {
    Play(_glow);
  }
}

void CardGlow::PlayUpgrade(float delay) { Play("upgrade", _glow, delay); }

}  // namespace Hud
