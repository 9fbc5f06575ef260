#include "engine/draw/Texture.h"

#include <png.h>

namespace Engine {

Texture::Texture(int width, int height) : _width(width), _height(height) {
  if (width <= 0 || height <= 0) throw ArgumentError("A texture is at least one pixel wide and high");
  // Copies of a clear pixel are written whole, default ones byte by byte: that shows when hundreds of pictures load.
  _pixels.resize(static_cast<size_t>(width) * static_cast<size_t>(height), Pixel{});
}

Texture::Texture(int width, int height, std::vector<Pixel> pixels) : Texture(width, height) {
  if (pixels.size() != _pixels.size()) throw ArgumentError("A texture takes as many pixels as it has");
  _pixels = std::move(pixels);
}

void Texture::Save(const std::filesystem::path& file) const {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<uint32_t>(_width);
  image.height = static_cast<uint32_t>(_height);
  image.format = PNG_FORMAT_RGBA;
  if (!png_image_write_to_file(&image, file.c_str(), 0, _pixels.data(), 0, nullptr))
    throw Error(fmt::format("{}: {}", file.string(), image.message));
}

std::shared_ptr<Texture> Texture::Read(const AssetFile& file) {
  constexpr uint32_t largest = 16384;
  const std::string bytes = file.GetBytes();
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  const std::unique_ptr<png_image, decltype(&png_image_free)> cleanUp(&image, png_image_free);
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) file.Fail("this is no PNG picture");
  if (image.width > largest || image.height > largest) file.Fail("the picture is too large");
  image.format = PNG_FORMAT_RGBA;
  auto texture = std::make_shared<Texture>(static_cast<int>(image.width), static_cast<int>(image.height));
  if (!png_image_finish_read(&image, nullptr, texture->_pixels.data(), 0, nullptr))
    file.Fail(fmt::format("the picture is damaged: {}", image.message));
  return texture;
}

void Texture::Set(int x, int y, Pixel pixel) {
  if (!Contains(x, y)) return;
  _pixels[IndexOf(x, y)] = pixel;
  ++_version;
}

void Texture::Clear(Pixel pixel) {
  std::ranges::fill(_pixels, pixel);
  ++_version;
}

void Texture::Copy(const Texture& from, int fromX, int fromY, int width, int height, int toX, int toY) {
  const int left = std::max({0, -fromX, -toX}), top = std::max({0, -fromY, -toY});
  const int right = std::min({width, from._width - fromX, _width - toX});
  const int bottom = std::min({height, from._height - fromY, _height - toY});
  for (int y = top; y < bottom && left < right; ++y)
    std::copy_n(&from._pixels[from.IndexOf(fromX + left, fromY + y)], right - left,
                &_pixels[IndexOf(toX + left, toY + y)]);
  ++_version;
}

}  // namespace Engine
