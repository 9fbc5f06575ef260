#pragma once
// A text set into lines: wrapped, aligned, measured, ready to be drawn. Interface and world share it.
//
//   layout.Arrange("Health <color=#ff0000>low</color>", {.font = font, .anchor = TextAnchor::MiddleCenter}, area);
//   layout.Draw(painter, {.place = matrix});
//
// Sizes are in units of whoever draws it. Letters stand on whole units, so that they stay sharp.

#include <span>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/draw/Painter.h"
#include "engine/text/Font.h"

namespace Engine {

ENUM(TextAnchor, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
     LowerRight)

struct TextStyle {
  const Font* font = nullptr;
  float size = 16;
  TextAnchor anchor = TextAnchor::UpperLeft;
  bool wraps = true;
  bool isPaged = false;   // lines that don't fit the area go to further pages
  bool isRich = true;     // reads <color=#rrggbb>…</color>
  float lineSpacing = 0;  // added between lines
  glm::vec4 outline{0};   // its colour; transparent: none
};

class TextLayout {
 public:
  // Left, right, top and bottom in the area's coordinates.
  struct Character {
    int line, page;
    float left, right, ascender, descender;
  };

  // The area is left, bottom, width, height.
  void Arrange(std::string_view text, const TextStyle& style, const glm::vec4& area);
  // The width and height that a text takes; without a greatest width it isn't wrapped.
  static glm::vec2 Measure(std::string_view text, const TextStyle& style, float greatestWidth = 0);

  // Every letter and blank, in order.
  std::span<const Character> GetCharacters() const { return _characters; }
  glm::vec2 GetSize() const { return _size; }  // of the widest line and of all lines of the longest page
  int GetLineCount() const { return _lines; }
  int GetPageCount() const { return _pages; }
  // What a page's letters blacken, without their outline, in the area's coordinates: left, bottom, right, top.
  glm::vec4 GetInk(int page = 0) const;

  // The letters' own colours are laid over the look's, and the outline fades with them.
  void Draw(Painter& painter, Painter::Look look, int page = 0) const;

 private:
  struct Letter {
    const Glyph* glyph;
    glm::vec2 pen;
    glm::vec4 colour;
  };

  std::vector<Character> _characters;
  std::vector<Letter> _letters;  // one for each character
  glm::vec4 _outline{0};
  float _scale = 1;  // of a letter's pixel
  glm::vec2 _size{0};
  int _lines = 0;
  int _pages = 1;
};

}  // namespace Engine
