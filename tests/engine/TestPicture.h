#pragma once
// What a screen of few pixels shows, written down as text.

#include <string>
#include <vector>

#include "engine/draw/Texture.h"

namespace Engine {

constexpr Pixel red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255}, black{0, 0, 0, 255};
using Rows = std::vector<std::string>;

// One letter a pixel, from the top: R, G, B, black ' ', others '?'.
inline Rows rowsOf(const Texture& picture) {
  Rows rows;
  for (int y = 0; y < picture.GetHeight(); ++y) {
    std::string& row = rows.emplace_back();
    for (int x = 0; x < picture.GetWidth(); ++x) {
      const Pixel pixel = picture.Get(x, y);
      row += pixel == red ? 'R' : pixel == green ? 'G' : pixel == blue ? 'B' : pixel == black ? ' ' : '?';
    }
  }
  return rows;
}

}  // namespace Engine
