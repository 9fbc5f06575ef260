#pragma once
// A picture: rows of 8-bit RGBA pixels, the top one first. Drawing keeps a copy of its own on the graphics card and
// renews it when the version has changed. Pixels that can be had again, from a file for one, leave the main memory once
// the card has them, and come back for whoever looks at them.

#include <array>
#include <cstdint>
#include <filesystem>
#include <functional>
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
  // `source` gives all pixels, and the same ones whenever it is asked.
  using Source = std::function<std::vector<Pixel>()>;
  Texture(int width, int height, Source source);

  int GetWidth() const { return _width; }
  int GetHeight() const { return _height; }
  std::span<const Pixel> GetPixels() const {
    if (_pixels.empty()) Recall();
    return _pixels;
  }
  // Of a picture that is needed no more.
  std::vector<Pixel> TakePixels() && { return std::move(Edit()); }
  // Outside of the picture everything is transparent, and nothing is written.
  Pixel Get(int x, int y) const { return Contains(x, y) ? GetPixels()[IndexOf(x, y)] : Pixel{}; }
  void Set(int x, int y, Pixel pixel);
  void Clear(Pixel pixel = {});
  // Copies a rectangle of another picture as it is, transparency included.
  void Copy(const Texture& from, int fromX, int fromY, int width, int height, int toX, int toY);

  uint32_t GetVersion() const { return _version; }

  // Frees the memory of the pixels if they can be had again. Only while no other thread looks at them.
  void Release() const {
    if (_source && !_pixels.empty()) _pixels = {};
  }

  // A PNG file.
  void Save(const std::filesystem::path& file) const;

 private:
  bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < _width && y < _height; }
  size_t IndexOf(int x, int y) const {
    return static_cast<size_t>(y) * static_cast<size_t>(_width) + static_cast<size_t>(x);
  }

  void Recall() const;
  // The pixels, to be changed.
  std::vector<Pixel>& Edit();

  int _width, _height;
  mutable std::vector<Pixel> _pixels;  // none while they are released
  Source _source;                      // none for pictures that only these pixels hold
  uint32_t _version = 1;

  friend class TexturePages;
  mutable std::shared_ptr<TextureCopy> _copy;  // on the graphics card, once it was drawn
};

}  // namespace Engine
