#pragma once
// Where the pictures lie on the graphics card: side by side on pages, all of one size and bound as one. So sprites,
// texts and looks from any number of files are drawn in one go. A texture comes here when it is first drawn, again
// whenever it has changed, and gives its place back when it ends. Those too large for a page get one of their own.

#include <cstdint>
#include <memory>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

namespace Engine {

class Texture;
class TextureCopy;

// A picture on the card, as the painter reads it.
struct PicturePlace {
  uint32_t texture = 0;  // one of its own, or 0: the common pages
  int page = 0;
  glm::vec2 corner{0};        // of the picture's top left pixel, in parts of the page
  glm::vec2 pixel{0};         // the size of a pixel, in parts of the page; y is negative where rows run upwards
  bool isMultiplied = false;  // colours are multiplied with their transparency already
};

class TexturePages {
 public:
  static constexpr int pageSize = 2048;

  TexturePages();
  ~TexturePages();
  TexturePages(const TexturePages&) = delete;
  TexturePages& operator=(const TexturePages&) = delete;

  const PicturePlace& Find(const Texture& texture);
  uint32_t GetTexture() const { return _texture; }
  // Grows whenever something on the card was made or changed, other than by drawing into it.
  static uint32_t version();
  // Counts the drawing contexts there have been; 0 while there is none. What is on the card ends with its context.
  static uint32_t context();
  // New pages on the card, as the painter reads them. They hold anything.
  static uint32_t make(int width, int height, int pages);

 private:
  friend class TextureCopy;

  // A row of pictures of about one height. Its gaps are kept from left to right.
  struct Shelf {
    struct Gap {
      int x, width;
    };
    int page, y, height;
    std::vector<Gap> gaps;
    bool IsEmpty() const { return gaps.size() == 1 && gaps[0].width == pageSize; }
  };

  std::unique_ptr<TextureCopy> Place(int width, int height);
  void Free(int page, int x, int y, int width);
  void Grow();
  void ClearEdges(int page, glm::ivec2 corner, glm::ivec2 size) const;  // round a picture

  const uint32_t _context;
  uint32_t _texture = 0;
  int _pages = 0;
  std::vector<int> _used;  // of each page, from the top down
  std::vector<Shelf> _shelves;
};

// A texture's own hold on its place on the card.
class TextureCopy {
 public:
  ~TextureCopy();

  PicturePlace place;
  uint32_t version = 0;

 private:
  friend class TexturePages;
  uint32_t _context = 0;
  bool _isShared = false;  // lies on the common pages
  glm::ivec2 _corner{0};
  int _width = 0;
};

}  // namespace Engine
