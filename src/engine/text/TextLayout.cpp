#include "engine/text/TextLayout.h"

#include "engine/Errors.h"
#include "engine/PooledMemory.h"
#include "engine/draw/Colour.h"

namespace Engine {
namespace {

// A text without its tags: its letters, and the colour of each.
struct Plain {
  std::u32string letters;
  PooledList<glm::vec4> colours;
};

// Broken sequences read as the replacement character.
char32_t nextLetter(std::string_view& text) {
  const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[i]); };
  const uint8_t first = byte(0);
  const size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  char32_t letter = length > 1 ? first & (0x7f >> length) : first;
  bool isWhole = length > 0 && length <= text.size();
  for (size_t i = 1; isWhole && i < length; ++i) {
    isWhole = byte(i) >> 6 == 2;
    letter = letter << 6 | (byte(i) & 0x3f);
  }
  text.remove_prefix(isWhole ? length : 1);
  return isWhole ? letter : U'\ufffd';
}

Plain readTags(std::string_view text, bool isRich) {
  Plain plain;
  PooledList<glm::vec4> colours{glm::vec4(1)};
  constexpr std::string_view opening = "<color=", closing = "</color>";
  while (!text.empty()) {
    if (isRich && text.starts_with(opening)) {
      const size_t end = text.find('>');
      if (const auto colour = parseColour(text.substr(opening.size(), end - opening.size()));
          colour && end != text.npos) {
        colours.push_back(*colour);
        text.remove_prefix(end + 1);
        continue;
      }
    }
    if (isRich && text.starts_with(closing) && colours.size() > 1) {
      colours.pop_back();
      text.remove_prefix(closing.size());
      continue;
    }
    const char32_t letter = nextLetter(text);
    if (letter == '\r') continue;
    plain.letters += letter;
    plain.colours.push_back(colours.back());
  }
  return plain;
}

bool isBlank(char32_t letter) { return letter == ' ' || letter == '\t' || letter == 0x3000; }

// Scripts that are written without blanks break anywhere, but not before what closes, nor after what opens. Korean has
// blanks.
bool breaksAnywhere(char32_t letter) {
  const bool isHangul = letter >= 0xac00 && letter < 0xd7a4;
  return letter >= 0x2e80 && letter < 0xff00 && !isHangul;
}
bool isKatakana(char32_t letter) { return letter >= 0x30a1 && letter <= 0x30fc; }
bool staysBehind(char32_t letter) {
  return std::u32string_view(U"、。，．・：；？！）」』】》〉…ー々ぁぃぅぇぉっゃゅょ,.:;?!)%”").find(letter) !=
         std::u32string_view::npos;
}
bool staysBefore(char32_t letter) {
  return std::u32string_view(U"（「『【《〈(“").find(letter) != std::u32string_view::npos;
}

bool canBreakBefore(std::u32string_view text, size_t at) {
  if (at == 0) return false;  // where writing runs from the right, a text ends with its first letter
  const char32_t before = text[at - 1], letter = text[at];
  if (isBlank(letter) || staysBehind(letter) || staysBefore(before)) return false;
  if (isKatakana(before) && isKatakana(letter)) return false;  // words from abroad, which are hard to read in parts
  if (before == '-') return letter < '0' || letter > '9';      // else it is a minus
  return isBlank(before) || breaksAnywhere(letter) || breaksAnywhere(before);
}

struct Line {
  size_t first, end;  // of the shapes
  float width;        // without the blanks at its end
};

// Breaks the shapes of one paragraph at the last place that fits, and words that are too long where they are.
void breakLines(std::u32string_view text, std::span<const Font::Shape> shapes, size_t offset, float greatest,
                PooledList<Line>& lines) {
  size_t first = 0, breakAt = 0;
  float width = 0, inked = 0, inkedAtBreak = 0, widthAtBreak = 0;
  for (size_t i = 0; i < shapes.size(); ++i) {
    const size_t letter = shapes[i].character;
    if (i > first && canBreakBefore(text, letter)) {
      breakAt = i;
      inkedAtBreak = inked;
      widthAtBreak = width;
    }
    const bool blank = isBlank(text[letter]);
    if (!blank && width + shapes[i].advance > greatest && i > first) {
      const bool atWord = breakAt > first;
      lines.push_back({offset + first, offset + (atWord ? breakAt : i), atWord ? inkedAtBreak : inked});
      first = atWord ? breakAt : i;
      width = atWord ? width - widthAtBreak : 0;
    }
    width += shapes[i].advance;
    if (!blank) inked = width;
  }
  lines.push_back({offset + first, offset + shapes.size(), inked});
}

// Shapes all paragraphs, one after the other.
PooledList<Line> breakText(std::u32string_view letters, const Font& font, float greatest,
                           std::vector<Font::Shape>& shapes) {
  PooledList<Line> lines;
  for (size_t start = 0; start <= letters.size();) {
    const size_t end = std::min(letters.find('\n', start), letters.size());
    const size_t before = shapes.size();
    font.ShapeText(letters.substr(start, end - start), shapes);
    for (size_t i = before; i < shapes.size(); ++i) shapes[i].character += start;
    breakLines(letters, std::span(shapes).subspan(before), before, greatest, lines);
    start = end + 1;
  }
  return lines;
}

}  // namespace

void TextLayout::Arrange(std::string_view text, const TextStyle& style, const glm::vec4& area) {
  if (!style.font) throw ArgumentError("A text needs a font");
  _characters.clear();
  _letters.clear();
  _scale = style.size / Font::pixelSize;
  _outline = style.outline;
  const Plain plain = readTags(text, style.isRich);
  const float greatest = style.wraps && area.z > 0 ? area.z / _scale : std::numeric_limits<float>::infinity();

  static std::vector<Font::Shape> shapes;  // keeps its memory
  shapes.clear();
  const PooledList<Line> lines = breakText(plain.letters, *style.font, greatest, shapes);
  _characters.reserve(shapes.size());
  _letters.reserve(shapes.size());
  const float ascender = style.font->GetAscender() * _scale, descender = style.font->GetDescender() * _scale;
  const float spacing = style.lineSpacing + style.font->GetLeading() * _scale;
  const float step = ascender - descender + spacing;
  const auto count = static_cast<int>(lines.size());
  const int fitting = std::max(static_cast<int>((area.w + spacing) / step), 1);
  const int onPage = style.isPaged ? std::min(fitting, count) : count;
  _lines = count;
  _pages = (count + onPage - 1) / onPage;
  _size = {0, static_cast<float>(onPage) * step - spacing};

  const int column = static_cast<int>(style.anchor) % 3, row = static_cast<int>(style.anchor) / 3;
  for (int number = 0; number < count; ++number) {
    const Line& line = lines[static_cast<size_t>(number)];
    const float width = line.width * _scale;
    _size.x = std::max(_size.x, width);
    const int page = number / onPage;
    const int shown = std::min(onPage, count - page * onPage);
    const float free = area.w - (static_cast<float>(shown) * step - spacing);
    const float top = std::floor(area.y + area.w - free * 0.5f * static_cast<float>(row));
    const float base = top - ascender - static_cast<float>(number % onPage) * step;
    const float left = std::floor(area.x + (area.z - width) * 0.5f * static_cast<float>(column));
    float pen = left;
    for (size_t i = line.first; i < line.end; ++i) {
      const Font::Shape& shape = shapes[i];
      const float next = pen + shape.advance * _scale;
      const float edge = left + width;  // blanks at the end take no place
      _characters.push_back(
          {number, page, std::min(pen, edge), std::min(next, edge), base + ascender, base + descender});
      _letters.push_back({shape.glyph, glm::vec2(pen, base) + shape.offset * _scale, plain.colours[shape.character]});
      pen = next;
    }
  }
}

glm::vec2 TextLayout::Measure(std::string_view text, const TextStyle& style, float greatestWidth) {
  static TextLayout layout;  // keeps its memory
  layout.Arrange(text, style, {0, 0, greatestWidth, 0});
  return layout.GetSize();
}

glm::vec4 TextLayout::GetInk(int page) const {
  constexpr float none = std::numeric_limits<float>::infinity();
  glm::vec2 low(none), high(-none);
  for (size_t i = 0; i < _letters.size(); ++i) {
    const auto& [glyph, pen, colour] = _letters[i];
    if (_characters[i].page != page || !glyph->picture) continue;
    const glm::vec2 corner = pen + glyph->corner * _scale;
    low = min(low, corner);
    high = max(high, corner + glyph->size * _scale);
  }
  return {low, high};
}

void TextLayout::Draw(Painter& painter, Painter::Look look, int page) const {
  const glm::vec4 colour = look.colour;
  const auto draw = [&](float border, auto&& pictureOf, auto&& colourOf) {
    for (size_t i = 0; i < _letters.size(); ++i) {
      const auto& [glyph, pen, own] = _letters[i];
      if (_characters[i].page != page || !glyph->picture) continue;
      const glm::vec2 size = glyph->size + 2 * border;
      look.colour = colourOf(own);
      painter.Draw(pictureOf(*glyph), {0, 0, size}, {pen + (glyph->corner - border) * _scale, size * _scale}, look);
    }
  };
  // All outlines lie below all letters.
  if (_outline.a > 0) {
    const glm::vec4 around = _outline * glm::vec4(1, 1, 1, colour.a);
    draw(
        1, [](const Glyph& glyph) -> const Texture& { return glyph.GetOutline(); }, [&](auto&) { return around; });
  }
  draw(
      0, [](const Glyph& glyph) -> const Texture& { return *glyph.picture; },
      [&](const glm::vec4& own) { return colour * own; });
}

}  // namespace Engine
