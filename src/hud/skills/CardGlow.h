#pragma once
// The glow around a card whose skill would rise to the next level with one more, and the flash when it does.

#include "ui/ImageClips.h"

namespace Hud {

class CardGlow final : public UI::ImageClips {
 public:
  void SetLevel(int level);  // that the skill would have; 1: no glow
  void PlayUpgrade(float delay = 0);

 private:
  bool _isCard = false;  // else a slot, which is smaller

  std::string _glow;
  EDITOR(CardGlow, ImageClips, _isCard)
};

}  // namespace Hud
