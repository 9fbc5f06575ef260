#include "engine/draw/Painter.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/Errors.h"
#include "engine/draw/RenderTexture.h"

namespace Engine {
namespace {

constexpr size_t mostPictures = 8192;  // in one piece

constexpr const char* vertexShader = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec3 picture;
layout(location = 2) in vec4 strip;
layout(location = 3) in float amount;
layout(location = 4) in vec4 colour;
out vec3 toPicture;
flat out vec4 toStrip;
flat out float stripAmount;
flat out vec4 tint;
void main() {
  gl_Position = vec4(position, 0, 1);
  toPicture = picture;
  toStrip = strip;
  stripAmount = amount;
  tint = colour;
}
)";

// One program a purpose: most pictures need the simplest, and processors that draw would work out all branches of a
// common one for every pixel.
constexpr const char* pixelShader = R"(
precision highp float;
precision highp sampler2DArray;
uniform sampler2DArray pictures;
uniform sampler2DArray strips;
uniform float isMultiplied;
in vec3 toPicture;
flat in vec4 toStrip;
flat in float stripAmount;
flat in vec4 tint;
out vec4 result;

vec4 stripAt(float part) { return texture(strips, vec3(toStrip.x + part * toStrip.w, toStrip.yz)); }

float toLinear(float value) {
  return value <= 0.04045 ? value / 12.92 : pow((value + 0.055) / 1.055, 2.4);
}

void main() {
  vec4 colour = texture(pictures, toPicture);
#ifdef MASK
  if (colour.a < 0.5) discard;
#endif
#ifdef GRADIENT_MAP
  vec3 mapped = stripAt(dot(colour.rgb, vec3(0.299, 0.587, 0.114))).rgb;
  colour.rgb = mix(colour.rgb, mapped, stripAmount);
#endif
#ifdef PALETTE
  vec4 swapped = stripAt(mod(floor(toLinear(colour.r) * 256.0), 256.0) / 255.0);
  colour.rgb = mix(colour.rgb, swapped.rgb, swapped.a * stripAmount);
#endif
  result = vec4(colour.rgb * tint.rgb * (tint.a * mix(colour.a, 1.0, isMultiplied)), colour.a * tint.a);
}
)";

uint32_t compile(GLenum kind, const char* purpose, const char* source) {
  const uint32_t shader = glCreateShader(kind);
  const char* const parts[] = {"#version 300 es\n", purpose, source};
  glShaderSource(shader, 3, parts, nullptr);
  glCompileShader(shader);
  GLint works = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &works);
  if (!works) {
    char text[1024] = {};
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    throw Error(fmt::format("A shader does not compile: {}", text));
  }
  return shader;
}

uint32_t makeProgram(const char* purpose) {
  const uint32_t program = glCreateProgram();
  for (const uint32_t shader :
       {compile(GL_VERTEX_SHADER, purpose, vertexShader), compile(GL_FRAGMENT_SHADER, purpose, pixelShader)}) {
    glAttachShader(program, shader);
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  glUseProgram(program);
  glUniform1i(glGetUniformLocation(program, "pictures"), 0);
  glUniform1i(glGetUniformLocation(program, "strips"), 1);
  return program;
}

glm::ivec4 overlap(const glm::ivec4& a, const glm::ivec4& b) {
  const glm::ivec2 low = max(glm::ivec2(a), glm::ivec2(b));
  const glm::ivec2 high = min(glm::ivec2(a) + glm::ivec2(a.z, a.w), glm::ivec2(b) + glm::ivec2(b.z, b.w));
  return {low, max(high - low, 0)};
}

}  // namespace

// How an axis of a picture with two borders fills a length.
void Painter::Cut(std::vector<Stretch>& stretches, float shown, float low, float high, float length, bool repeated) {
  stretches.clear();
  const float shrink = std::min(length / std::max(low + high, 1e-6f), 1.f);
  const float from = low * shrink, to = length - high * shrink;
  const float middle = shown - low - high;
  if (low > 0) stretches.push_back({0, from, 0, low});
  if (!repeated) {
    if (to > from) stretches.push_back({from, to, low, low + middle});
  } else if (middle > 0) {
    constexpr int mostTiles = 1000;
    for (int tile = 0; tile < mostTiles; ++tile) {
      const float at = from + static_cast<float>(tile) * middle, part = std::min(middle, to - at);
      if (part < 1e-3f) break;
      stretches.push_back({at, at + part, low, low + part});
    }
  }
  if (high > 0) stretches.push_back({to, length, shown - high, shown});
}

Painter::Painter() : _white(1, 1) {
  _white.Clear({255, 255, 255, 255});
  _programs = {makeProgram(""), makeProgram("#define GRADIENT_MAP\n"), makeProgram("#define PALETTE\n"),
               makeProgram("#define MASK\n")};

  std::vector<uint16_t> corners;
  corners.reserve(mostPictures * 6);
  for (size_t i = 0; i < mostPictures; ++i)
    for (const size_t corner : {0, 1, 2, 0, 2, 3}) corners.push_back(static_cast<uint16_t>(i * 4 + corner));
  glGenVertexArrays(1, &_layout);
  glBindVertexArray(_layout);
  glGenBuffers(1, &_indices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(uint16_t)), corners.data(),
               GL_STATIC_DRAW);
  glGenBuffers(1, &_buffer);
  glBindBuffer(GL_ARRAY_BUFFER, _buffer);
  const auto attribute = [](uint32_t index, int count, GLenum type, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                          reinterpret_cast<const void*>(offset));
  };
  attribute(0, 2, GL_FLOAT, offsetof(Vertex, position));
  attribute(1, 3, GL_FLOAT, offsetof(Vertex, picture));
  attribute(2, 4, GL_FLOAT, offsetof(Vertex, strip));
  attribute(3, 1, GL_FLOAT, offsetof(Vertex, amount));
  attribute(4, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour));

  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

Painter::~Painter() {
  glDeleteBuffers(1, &_buffer);
  glDeleteBuffers(1, &_indices);
  glDeleteVertexArrays(1, &_layout);
  for (const uint32_t program : _programs) glDeleteProgram(program);
}

void Painter::SetTarget(const RenderTexture& target, std::optional<glm::ivec4> viewport) {
  EndMask();  // also one that a failure has left open
  _viewport = viewport.value_or(glm::ivec4(0, 0, target.GetSize()));
  glBindFramebuffer(GL_FRAMEBUFFER, target.GetFramebuffer());
  glViewport(_viewport.x, _viewport.y, _viewport.z, _viewport.w);
  glEnable(GL_SCISSOR_TEST);
  SetClip({});
}

void Painter::SetClip(std::optional<glm::ivec4> clip) {
  const glm::ivec4 area = clip ? overlap(*clip, _viewport) : _viewport;
  if (area == _clip) return;
  Flush();
  _clip = area;
  glScissor(area.x, area.y, area.z, area.w);
}

void Painter::Clear(const glm::vec4& colour) {
  Flush();
  glClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
  glClear(GL_COLOR_BUFFER_BIT);
}

void Painter::SetView(const glm::mat4& toTarget) { _view = toTarget; }

void Painter::BeginMask() {
  Flush();
  glEnable(GL_STENCIL_TEST);
  glStencilFunc(GL_ALWAYS, 1, 0xff);
  glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
  glColorMask(false, false, false, false);
  _isMask = true;
}

void Painter::EndMask() {
  Flush();
  glColorMask(true, true, true, true);
  _isMask = false;
  _masking = Masking::Ignored;
  glDisable(GL_STENCIL_TEST);
}

void Painter::ClearMask() {
  Flush();
  glClear(GL_STENCIL_BUFFER_BIT);
}

void Painter::SetMasking(Masking masking) {
  if (masking == _masking) return;
  Flush();
  _masking = masking;
  (masking == Masking::Ignored ? glDisable : glEnable)(GL_STENCIL_TEST);
  glStencilFunc(masking == Masking::Inside ? GL_EQUAL : GL_NOTEQUAL, 1, 0xff);
  glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

void Painter::Add(const PicturePlace& place, const glm::vec4& part, const glm::vec4& area, const Look& look) {
  if (place.texture != _picture || place.isMultiplied != _isMultiplied || _vertices.size() == mostPictures * 4) {
    Flush();
    _picture = place.texture;
    _isMultiplied = place.isMultiplied;
  }
  Vertex vertex{};
  const glm::vec4 colour = clamp(look.colour, 0.f, 1.f) * 255.f + 0.5f;
  for (int i = 0; i < 4; ++i) vertex.colour[i] = static_cast<uint8_t>(colour[i]);
  if (const Recolouring& to = look.recolouring; to.strip && to.amount > 0) {
    const PicturePlace& strip = _pages.Find(*to.strip);
    vertex.strip = {strip.corner + strip.pixel * 0.5f, strip.page,
                    strip.pixel.x * static_cast<float>(to.strip->GetWidth() - 1)};
    vertex.amount = to.amount;
    // Pictures in their own colours go along with recoloured ones.
    const Purpose purpose = to.kind == Recolouring::Kind::GradientMap ? Purpose::GradientMap : Purpose::Palette;
    if (_purpose != Purpose::Plain && _purpose != purpose) Flush();
    _purpose = purpose;
  }
  const glm::mat4 toTarget = _view * look.place;
  const glm::vec2 origin(toTarget * glm::vec4(area.x, area.y, 0, 1));
  const glm::vec2 right = glm::vec2(toTarget[0]) * area.z, up = glm::vec2(toTarget[1]) * area.w;
  const glm::vec2 low = place.corner + glm::vec2(part.x, part.y + part.w) * place.pixel;
  const glm::vec2 high = place.corner + glm::vec2(part.x + part.z, part.y) * place.pixel;
  const auto corner = [&](glm::vec2 position, float x, float y) {
    vertex.position = position;
    vertex.picture = {x, y, place.page};
    _vertices.push_back(vertex);
  };
  corner(origin, low.x, low.y);
  corner(origin + right, high.x, low.y);
  corner(origin + right + up, high.x, high.y);
  corner(origin + up, low.x, high.y);
}

void Painter::Draw(const Texture& texture, const glm::vec4& part, const glm::vec4& area, const Look& look) {
  Add(_pages.Find(texture), part, area, look);
}

void Painter::Draw(const RenderTexture& picture, const glm::vec4& area, const Look& look) {
  Add(picture.GetPlace(), {0, 0, picture.GetSize()}, area, look);
}

void Painter::Fill(const glm::vec4& area, const Look& look) { Draw(_white, {0, 0, 1, 1}, area, look); }

void Painter::Draw(const Sprite& sprite, const Look& look) {
  const glm::vec2 own(sprite.size);
  const glm::vec2 size = look.size.value_or(own);
  const glm::vec2 low = -sprite.pivot / own * size;
  const PicturePlace& place = _pages.Find(*sprite.texture);
  Look flipped = look;
  if (look.flip.x) flipped.place[0] = -flipped.place[0];
  if (look.flip.y) flipped.place[1] = -flipped.place[1];
  if (look.mode == SpriteDrawMode::Simple) return Add(place, {sprite.corner, own}, {low, size}, flipped);

  const bool isTiled = look.mode == SpriteDrawMode::Tiled;
  Cut(_columns, own.x, sprite.border.x, sprite.border.z, size.x, isTiled);
  Cut(_rows, own.y, sprite.border.y, sprite.border.w, size.y, isTiled);
  for (const Stretch& row : _rows) {
    for (const Stretch& column : _columns) {
      const glm::vec4 part(glm::vec2(sprite.corner) + glm::vec2(column.shownFrom, own.y - row.shownTo),
                           column.shownTo - column.shownFrom, row.shownTo - row.shownFrom);
      Add(place, part, {low + glm::vec2(column.from, row.from), column.to - column.from, row.to - row.from}, flipped);
    }
  }
}

void Painter::Flush() {
  if (_vertices.empty()) return;
  ++_drawCalls;
  const Purpose purpose = _isMask ? Purpose::Mask : std::exchange(_purpose, Purpose::Plain);
  const uint32_t program = _programs[static_cast<size_t>(purpose)];
  glUseProgram(program);
  glUniform1f(glGetUniformLocation(program, "isMultiplied"), _isMultiplied);
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D_ARRAY, _pages.GetTexture());
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D_ARRAY, _picture ? _picture : _pages.GetTexture());
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_vertices.size() * sizeof(Vertex)), _vertices.data(),
               GL_STREAM_DRAW);
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(_vertices.size() / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
  _vertices.clear();
}

}  // namespace Engine
