#pragma once
// Shows an image in other colours: a picture that was drawn in those of one sprite takes, pixel for pixel, those of
// another. So a sign is drawn once for all its colours. Pixels are paired in their order, row by row from below; a swap
// that has too few for its source is a mistake of the content, told once, and changes nothing.

#include "engine/canvas/Image.h"

namespace ScenoComponents {

class PaletteSwap final : public Engine::Component {
 public:
  void Swap(const Engine::Sprite& from, const Engine::Sprite& to);
  void Swap();  // with the palettes set up on it
  void Unswap();
  void Activate(bool active) { active ? Swap() : Unswap(); }

 private:
  const Engine::Texture* GetPalette() const;  // one for all with the same fields; none when the pixels don't suffice
  std::unique_ptr<Engine::Texture> MakePalette() const;

  Engine::OptionalRef<Engine::Image> img;  // the one on its object unless set
  const Engine::Sprite* source = nullptr;
  const Engine::Sprite* swap = nullptr;
  // Pixels at the edges of `swap` that are no colours. Rows count from below, so the lowest ones are the top's.
  int borderTop = 0, borderLeft = 0, borderBottom = 0, borderRight = 0;
  bool rejectTransparentSwapPixels = true;  // otherwise such a pixel takes back what one before it gave to its colour

  EDITOR(PaletteSwap, Component, img, source, swap, borderTop, borderLeft, borderBottom, borderRight,
         rejectTransparentSwapPixels)
  BINDABLE(PaletteSwap, Component, Activate)
};

}  // namespace ScenoComponents
