#pragma once
// A picture on the graphics card that is drawn into: the one that becomes the window's, and those that cameras make for
// others to show. Its colours are multiplied with their transparency.

#include <cstdint>

#include <glm/vec2.hpp>

#include "engine/draw/TexturePages.h"

namespace Engine {

class Texture;

class RenderTexture {
 public:
  explicit RenderTexture(glm::ivec2 size);
  ~RenderTexture();
  RenderTexture(const RenderTexture&) = delete;
  RenderTexture& operator=(const RenderTexture&) = delete;

  glm::ivec2 GetSize() const { return _size; }
  // What was in it is lost. Also makes it anew when its context has gone.
  void Resize(glm::ivec2 size);

  uint32_t GetFramebuffer() const { return _framebuffer; }
  const PicturePlace& GetPlace() const { return _place; }
  // A copy that the program can look at. Waits for all drawing.
  std::shared_ptr<Texture> Read() const;

 private:
  void Create();
  void Release();

  glm::ivec2 _size;
  uint32_t _context = 0;  // in which it was made; see TexturePages
  uint32_t _framebuffer = 0;
  uint32_t _stencil = 0;
  PicturePlace _place;
};

}  // namespace Engine
