#include "engine/draw/RenderTexture.h"

#include <epoxy/gl.h>

#include "engine/Errors.h"
#include "engine/draw/Texture.h"

namespace Engine {
namespace {

glm::ivec2 checked(glm::ivec2 size) {
  if (size.x <= 0 || size.y <= 0) throw ArgumentError("A picture is at least one pixel wide and high");
  return size;
}

}  // namespace

RenderTexture::RenderTexture(glm::ivec2 size) : _size(checked(size)) { Create(); }
RenderTexture::~RenderTexture() { Release(); }

void RenderTexture::Resize(glm::ivec2 size) {
  if (checked(size) == _size && _context == TexturePages::context()) return;
  Release();
  _size = size;
  Create();
}

void RenderTexture::Create() {
  _context = TexturePages::context();
  _place.texture = TexturePages::make(_size.x, _size.y, 1);
  glGenRenderbuffers(1, &_stencil);
  glBindRenderbuffer(GL_RENDERBUFFER, _stencil);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, _size.x, _size.y);
  glGenFramebuffers(1, &_framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
  glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, _place.texture, 0, 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, _stencil);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw Error(fmt::format("A picture of {} x {} pixels cannot be drawn into", _size.x, _size.y));
  glDisable(GL_SCISSOR_TEST);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);

  _place.corner = {0, 1};
  _place.pixel = glm::vec2(1, -1) / glm::vec2(_size);
  _place.isMultiplied = true;
}

void RenderTexture::Release() {
  if (_context != TexturePages::context()) return;
  glDeleteFramebuffers(1, &_framebuffer);
  glDeleteRenderbuffers(1, &_stencil);
  glDeleteTextures(1, &_place.texture);
}

std::shared_ptr<Texture> RenderTexture::Read() const {
  const auto width = static_cast<size_t>(_size.x), height = static_cast<size_t>(_size.y);
  std::vector<Pixel> rows(width * height);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
  glReadPixels(0, 0, _size.x, _size.y, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
  for (size_t y = 0; y < height / 2; ++y)
    std::ranges::swap_ranges(std::span(rows).subspan(y * width, width),
                             std::span(rows).subspan((height - 1 - y) * width, width));
  return std::make_shared<Texture>(_size.x, _size.y, std::move(rows));
}

}  // namespace Engine
