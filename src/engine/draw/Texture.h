#pragma once
// A picture: rows of 8-bit RGBA pixels, the top one first. Drawing keeps a copy of its own and renews it when the
// version has changed.

#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <vector>

#include "engine/scene/Assets.h"

namespace Engine {

struct Pixel {
  uint8_t r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Pixel&) const = default;
};

class TextureCopy;

class Texture final : public Asset {
 public:
  static constexpr std::array extensions{".png"};
  static std::shared_ptr<Texture> Read(const AssetFile& file);

  Texture(int width, int height);
  Texture(int width, int height, std::vector<Pixel> pixels);

  int GetWidth() const { return _width; }
  int GetHeight() const { return _height; }
  std::span<const Pixel> GetPixels() const { return _pixels; }
  // Outside of the picture everything is transparent, and nothing is written.
  Pixel Get(int x, int y) const { return Contains(x, y) ? _pixels[IndexOf(x, y)] : Pixel{}; }
  void Set(int x, int y, Pixel pixel);
  void Clear(Pixel pixel = {});
  // Copies a rectangle of another picture as it is, transparency included.
  void Copy(const Texture& from, int fromX, int fromY, int width, int height, int toX, int toY);

  uint32_t GetVersion() const { return _version; }

  // A PNG file.
  void Save(const std::filesystem::path& file) const;

 private:
  bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < _width && y < _height; }
  size_t IndexOf(int x, int y) const {
    return static_cast<size_t>(y) * static_cast<size_t>(_width) + static_cast<size_t>(x);
  }

  int _width, _height;
  std::vector<Pixel> _pixels;
  uint32_t _version = 1;

  friend class TexturePages;
  mutable std::shared_ptr<TextureCopy> _copy;  // on the graphics card, once it was drawn
};

}  // namespace Engine
