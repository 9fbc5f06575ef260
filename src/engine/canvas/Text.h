#pragma once
// Shows a text in its rectangle, wrapped to its width. `<color=#rrggbb>…</color>` colours a part of it.
//
//   "Text": { "text": "Are you sure?", "font": "Fonts/Plain", "alignment": "MiddleCenter" }

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"
#include "engine/text/TextLayout.h"

namespace Engine {

class Text final : public Graphic, public IExtended {
 public:
  const std::string& GetText() const { return text; }
  void SetText(std::string_view value);
  const Font* GetFont() const { return font; }
  void SetFont(const Font* value) { Set(font, value); }
  float GetFontSize() const { return size; }
  void SetFontSize(float value) { Set(size, value); }
  void SetAlignment(TextAnchor value) { Set(alignment, value); }
  void SetOutline(const glm::vec4& colour) { Set(outline, colour); }
  glm::vec4 GetMargins() const { return margins; }

  // Of a text that goes on beyond its rectangle; the first is 0.
  int GetPage() const { return _page; }
  void SetPage(int page) { _page = page; }

  // Its lines and characters as they are now, counted from the rectangle's lower left corner.
  const TextLayout& GetLayout() const;

  // Of all its lines, wrapped to that width.
  float GetHeight(float width) const;

  Extent GetExtent(int axis) const override;
  void Draw(Painter& painter, const Painter::Look& look) const override;

 private:
  template <class T>
  void Set(T& field, T value) {
    if (std::exchange(field, value) != value) Tell();
  }
  void Tell();
  TextStyle GetStyle() const;

  std::string text;
  const Font* font = nullptr;
  float size = 16;
  TextAnchor alignment = TextAnchor::UpperLeft;
  bool wraps = true;
  bool isPaged = false;
  bool isRich = true;
  float lineSpacing = 0;
  glm::vec4 outline{0};  // its colour
  glm::vec4 margins{0};  // left, bottom, right, top
  int _page = 0;

  mutable TextLayout _layout;
  mutable glm::vec2 _room{-1};  // for which it was made; -1: it is out of date

  EDITOR(Text, Graphic, text, font, size, alignment, wraps, isPaged, isRich, lineSpacing, outline, margins)
  BINDABLE(Text, Graphic, SetText)
};

}  // namespace Engine
