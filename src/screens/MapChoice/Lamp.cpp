#include "screens/MapChoice/Lamp.h"

namespace Screens {

void Lamp::Setup(const std::string& level) {
  _tooltip->SetVar("value", level);
  _tooltip->Set("Maps.Level");
}

void Lamp::Show(const Look& look) {
  _img->SetSprite(look.sprite);
  _btn->SetSprites(look.states);
  if (look.halo.empty()) {
    _circle->Stop();
  } else {
    _circle->Play(look.halo);
  }
}

}  // namespace Screens
