#include "views/marks/PaletteSwap.h"

#include "engine/draw/Sprite.h"

namespace ScenoComponents {
namespace {

constexpr int COLOURS = 256;

// Where drawing looks up a pixel of this red; see Painter.h.
int placeOf(uint8_t red) {
  const float value = static_cast<float>(red) / 255;
  const float linear = value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
  return static_cast<int>(linear * COLOURS) % COLOURS;
}

std::unique_ptr<Engine::Texture> makePalette(const Engine::Sprite& from, const Engine::Sprite& to) {
  if (from.size != to.size) throw Engine::ArgumentError("Colours are swapped between sprites of one size");
  auto palette = std::make_unique<Engine::Texture>(COLOURS, 1);
  for (int y = 0; y < from.size.y; ++y) {
    for (int x = 0; x < from.size.x; ++x) {
      const Engine::Pixel old = from.texture->Get(from.corner.x + x, from.corner.y + y);
      const Engine::Pixel colour = to.texture->Get(to.corner.x + x, to.corner.y + y);
      if (old.a > 0 && colour.a > 0) palette->Set(placeOf(old.r), 0, colour);
    }
  }
  return palette;
}

const Engine::Texture& paletteOf(const Engine::Sprite& from, const Engine::Sprite& to) {
  static std::map<std::pair<const Engine::Sprite*, const Engine::Sprite*>, std::unique_ptr<Engine::Texture>> palettes;
  auto& palette = palettes[{&from, &to}];
  if (!palette) palette = makePalette(from, to);
  return *palette;
}

}  // namespace

void PaletteSwap::Swap(const Engine::Sprite& from, const Engine::Sprite& to) {
  source = &from;
  swap = &to;
  Swap();
}

void PaletteSwap::Swap() {
  if (!img) img = GetComponent<Engine::Image>();
  if (img && source && swap) img->palette = &paletteOf(*source, *swap);
}

void PaletteSwap::Unswap() {
  if (img) img->palette = nullptr;
}

}  // namespace ScenoComponents
