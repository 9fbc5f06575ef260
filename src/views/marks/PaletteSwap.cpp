#include "views/marks/PaletteSwap.h"

#include "engine/Log.h"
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

// A part of a sprite, whose pixels count row by row from below.
struct Area {
  const Engine::Sprite& sprite;
  glm::ivec2 low, size;

  int Count() const { return std::max(size.x, 0) * std::max(size.y, 0); }
  Engine::Pixel At(int index) const {
    const glm::ivec2 place = low + glm::ivec2(index % size.x, index / size.x);
    return sprite.texture->Get(sprite.corner.x + place.x, sprite.corner.y + sprite.size.y - 1 - place.y);
  }
};

}  // namespace

void PaletteSwap::Swap(const Engine::Sprite& from, const Engine::Sprite& to) {
  source = &from;
  swap = &to;
  Swap();
}

void PaletteSwap::Swap() {
  if (!img) img = TryGetComponent<Engine::Image>();
  if (!img || !source || !swap) return;
  if (const Engine::Texture* palette = GetPalette()) img->palette = palette;
}

void PaletteSwap::Unswap() {
  if (img) img->palette = nullptr;
}

const Engine::Texture* PaletteSwap::GetPalette() const {
  const std::tuple recipe(source, swap, borderTop, borderLeft, borderBottom, borderRight, rejectTransparentSwapPixels);
  static std::map<std::remove_const_t<decltype(recipe)>, std::unique_ptr<Engine::Texture>> palettes;
  const auto [palette, isNew] = palettes.try_emplace(recipe);
  if (isNew) palette->second = MakePalette();
  return palette->second.get();
}

std::unique_ptr<Engine::Texture> PaletteSwap::MakePalette() const {
  const Area from{*source, {0, 0}, source->size};
  const Area to{
      *swap, {borderLeft, borderTop}, swap->size - glm::ivec2(borderLeft + borderRight, borderTop + borderBottom)};
  if (to.Count() < from.Count()) {
    Engine::Log::error("\"{}\" has {} colours for the {} pixels of \"{}\"", swap->address, to.Count(), from.Count(),
                       source->address);
    return nullptr;
  }
  auto palette = std::make_unique<Engine::Texture>(COLOURS, 1);
  for (int i = 0; i < from.Count(); ++i) {
    const Engine::Pixel old = from.At(i), colour = to.At(i);
    if (old.a > 0 && (colour.a > 0 || !rejectTransparentSwapPixels)) palette->Set(placeOf(old.r), 0, colour);
  }
  return palette;
}

}  // namespace ScenoComponents
