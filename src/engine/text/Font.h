#pragma once
// Letters. A font is a list of files, of which each fills the gaps of those before it:
//
//   { "faces": ["Plain.bdf", "unifont.otf"], "leading": 2 }  // pixels between lines
//
// They stand beside the list or among the system's fonts. Letters are pictures of whole pixels; at the size 16 one of
// them is one pixel of the interface.

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/draw/Texture.h"

namespace Engine {

struct Glyph {
  std::unique_ptr<Texture> picture;  // white; none for blanks
  glm::vec2 corner{0};               // the picture's lower left, from the pen on the base line
  glm::vec2 size{0};

  // The letter grown by a pixel on all sides, to lie below it. Made when it is first asked for.
  const Texture& GetOutline() const;

 private:
  mutable std::unique_ptr<Texture> _outline;
};

class Font final : public Asset {
 public:
  static constexpr std::array extensions{".json"};
  static constexpr float pixelSize = 16;
  static std::shared_ptr<Font> Read(const AssetFile& file);
  void Finish();

  Font();
  ~Font() override;

  // Of the first face; in pixels, both upwards from the base line.
  float GetAscender() const;
  float GetDescender() const;
  float GetLeading() const { return _leading; }

  // A letter or more, as the script shapes it, and how far it moves the pen.
  struct Shape {
    const Glyph* glyph;
    glm::vec2 offset;
    float advance;
    size_t character;  // the first one of the text that it stands for
  };
  void ShapeText(std::u32string_view text, std::vector<Shape>& shapes) const;

 private:
  struct Face;
  Face& FaceOf(char32_t character) const;

  std::vector<std::unique_ptr<Face>> _faces;
  float _leading = 0;
};

}  // namespace Engine
