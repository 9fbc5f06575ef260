#pragma once
// Draws pictures in the order in which they are handed over. It gathers a whole frame and sends it to the graphics card
// in as few pieces as it can: only a change of target, clip or mask, and pictures that lie on no common page, begin a
// new one. A frame that would look like the last one isn't sent at all, so that still screens cost no power.
//
//   painter.SetTarget(screen);
//   painter.SetView(toTarget);                        // from the coordinates that follow to -1..1, y up
//   painter.Draw(*sprite, {.place = matrix, .colour = red});
//   painter.Send();
//
// Colours are plain, from 0 to 1, and not multiplied with their transparency.

#include <optional>

#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>

#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteDrawMode.h"
#include "engine/draw/TexturePages.h"

namespace Engine {

class RenderTexture;

// Changes a picture's colours to those of a strip, a texture one pixel high. A gradient map is looked up by brightness;
// a palette of 256 by the red channel, in linear light, and where it is transparent the picture stays as it is.
struct Recolouring {
  enum class Kind { GradientMap, Palette };
  const Texture* strip = nullptr;
  Kind kind = Kind::GradientMap;
  float amount = 0;  // 0: the picture's own colours, 1: the strip's
};

// Whether only the parts inside or outside of masks are drawn.
ENUM(Masking, Ignored, Inside, Outside)

class Painter {
 public:
  Painter();
  ~Painter();
  Painter(const Painter&) = delete;
  Painter& operator=(const Painter&) = delete;

  // Where to draw, and in which part of it: left, bottom, width, height in pixels; all of it without one.
  void SetTarget(const RenderTexture& target, std::optional<glm::ivec4> viewport = {});
  void Clear(const glm::vec4& colour);
  void SetView(const glm::mat4& toTarget);
  // Nothing is drawn outside: left, bottom, width, height in pixels of the target.
  void SetClip(std::optional<glm::ivec4> clip);

  // Masks gather until they are cleared; what is drawn between `BeginMask` and `EndMask` shows nothing, but belongs to
  // the mask wherever it isn't transparent.
  void BeginMask();
  void EndMask();
  void ClearMask();
  void SetMasking(Masking masking);

  struct Look {
    glm::mat4 place{1};  // from the picture's own space, whose origin is its pivot, to that of the view
    glm::vec4 colour{1};
    Recolouring recolouring;
    SpriteDrawMode mode = SpriteDrawMode::Simple;
    std::optional<glm::vec2> size;  // else the sprite's own
    glm::bvec2 flip{false};
  };
  void Draw(const Sprite& sprite, const Look& look);

  // A part of a picture (left, top, width, height in pixels) over an area (left, bottom, width, height).
  void Draw(const Texture& texture, const glm::vec4& part, const glm::vec4& area, const Look& look);
  void Draw(const RenderTexture& picture, const glm::vec4& area, const Look& look);
  void Fill(const glm::vec4& area, const Look& look);

  // Ends the frame. False when nothing has changed since the last one, and its pictures stay as they are.
  bool Send();
  int GetDrawCalls() const;  // that the last frame takes

 private:
  struct Vertex {
    glm::vec2 position;
    glm::vec3 picture;  // on its page, and which one
    glm::vec4 strip;    // left end, middle, page, length
    float amount;       // of the strip
    uint8_t colour[4];
  };
  // One stretch of an axis: from where to where it goes, and which part of the picture it shows.
  struct Stretch {
    float from, to;
    float shownFrom, shownTo;
  };
  static void Cut(std::vector<Stretch>& stretches, float shown, float low, float high, float length, bool repeated);
  void Add(const PicturePlace& place, const glm::vec4& part, const glm::vec4& area, const Look& look);

  enum class Purpose { Plain, GradientMap, Palette, Mask };
  // What is done in one go, and where. Pictures follow those of the piece before.
  struct Piece {
    enum class Kind { Pictures, Clearing, ClearingMask } kind = Kind::Pictures;
    uint32_t target = 0;
    glm::ivec4 viewport{0}, clip{0};
    glm::vec4 background{0};
    Masking masking = Masking::Ignored;
    Purpose purpose = Purpose::Plain;
    uint32_t texture = 0;  // what the pictures lie on, as in PicturePlace
    bool isMultiplied = false;
    size_t vertices = 0;
    bool operator==(const Piece&) const = default;
  };
  struct Frame {
    std::vector<Piece> pieces;
    std::vector<Vertex> vertices;  // four a picture: lower left, lower right, upper right, upper left
    uint32_t pages = 0;            // their version
    bool operator==(const Frame& other) const;
  };
  void EndPiece();
  void AddClearing(Piece::Kind kind, const glm::vec4& background = {});
  void Send(const Piece& piece, const Vertex* vertices);

  TexturePages _pages;
  Texture _white;
  glm::mat4 _view{1};
  Piece _piece;  // that is being gathered
  Frame _frame, _lastFrame;
  std::vector<Stretch> _columns, _rows;  // of the sprite being cut

  std::array<uint32_t, 4> _programs{};  // by purpose
  uint32_t _buffer = 0, _indices = 0, _layout = 0;
};

}  // namespace Engine
