#include "engine/draw/Texture.h"

#include <png.h>

namespace Engine {
namespace {

std::vector<Pixel> decode(const AssetFile& file, glm::ivec2& size) {
  constexpr uint32_t largest = 16384;
  const std::string bytes = file.GetBytes();
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  const std::unique_ptr<png_image, decltype(&png_image_free)> cleanUp(&image, png_image_free);
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) file.Fail("this is no PNG picture");
  if (image.width > largest || image.height > largest) file.Fail("the picture is too large");
  image.format = PNG_FORMAT_RGBA;
  size = {image.width, image.height};
  std::vector pixels(size_t{image.width} * image.height, Pixel{});
  if (!png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr))
    file.Fail(fmt::format("the picture is damaged: {}", image.message));
  return pixels;
}

}  // namespace

Texture::Texture(int width, int height, std::vector<Pixel> pixels)
    : _width(width), _height(height), _pixels(std::move(pixels)) {
  if (width <= 0 || height <= 0) throw ArgumentError("A texture is at least one pixel wide and high");
  if (_pixels.size() != static_cast<size_t>(width) * static_cast<size_t>(height))
    throw ArgumentError("A texture takes as many pixels as it has");
}

// Copies of a clear pixel are written whole, default ones byte by byte: that shows when hundreds of pictures load.
Texture::Texture(int width, int height)
    : Texture(
          width, height,
          std::vector(static_cast<size_t>(std::max(width, 0)) * static_cast<size_t>(std::max(height, 0)), Pixel{})) {}

Texture::Texture(int width, int height, Source source) : Texture(width, height, source()) {
  _source = std::move(source);
}

void Texture::Save(const std::filesystem::path& file) const {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<uint32_t>(_width);
  image.height = static_cast<uint32_t>(_height);
  image.format = PNG_FORMAT_RGBA;
  if (!png_image_write_to_file(&image, file.c_str(), 0, GetPixels().data(), 0, nullptr))
    throw Error(fmt::format("{}: {}", file.string(), image.message));
}

std::shared_ptr<Texture> Texture::Read(const AssetFile& file) {
  glm::ivec2 size;
  std::vector<Pixel> pixels = decode(file, size);
  const auto texture = std::make_shared<Texture>(size.x, size.y, std::move(pixels));
  texture->_source = [file, size] {
    glm::ivec2 sizeNow;
    std::vector<Pixel> again = decode(file, sizeNow);
    if (sizeNow != size) file.Fail("the picture has changed its size while the game runs");
    return again;
  };
  return texture;
}

void Texture::Recall() const { _pixels = _source(); }

std::vector<Pixel>& Texture::Edit() {
  if (_pixels.empty()) Recall();
  if (_source) _source = nullptr;
  ++_version;
  return _pixels;
}

void Texture::Set(int x, int y, Pixel pixel) {
  if (!Contains(x, y)) return;
  Edit()[IndexOf(x, y)] = pixel;
}

void Texture::Clear(Pixel pixel) { std::ranges::fill(Edit(), pixel); }

void Texture::Copy(const Texture& from, int fromX, int fromY, int width, int height, int toX, int toY) {
  const int left = std::max({0, -fromX, -toX}), top = std::max({0, -fromY, -toY});
  const int right = std::min({width, from._width - fromX, _width - toX});
  const int bottom = std::min({height, from._height - fromY, _height - toY});
  const std::span<const Pixel> source = from.GetPixels();
  std::vector<Pixel>& own = Edit();
  for (int y = top; y < bottom && left < right; ++y)
    std::copy_n(&source[from.IndexOf(fromX + left, fromY + y)], right - left, &own[IndexOf(toX + left, toY + y)]);
}

}  // namespace Engine
