#pragma once
// Shows an image in other colours: a picture that was drawn in those of one sprite takes, pixel for pixel, those of
// another. So a sign is drawn once for all its colours.

#include "engine/canvas/Image.h"

namespace ScenoComponents {

class PaletteSwap final : public Engine::Component {
 public:
  void Swap(const Engine::Sprite& from, const Engine::Sprite& to);
  void Swap();  // with the palettes set up on it
  void Unswap();
  void Activate(bool active) { active ? Swap() : Unswap(); }

 private:
  Engine::Ref<Engine::Image> img;  // the one on its object unless set
  const Engine::Sprite* source = nullptr;
  const Engine::Sprite* swap = nullptr;

  EDITOR(PaletteSwap, Component, img, source, swap)
  BINDABLE(PaletteSwap, Component, Activate)
};

}  // namespace ScenoComponents
