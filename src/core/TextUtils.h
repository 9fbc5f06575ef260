#pragma once
// Turns keys and variables into the texts that players read. Main loop only.

#include <memory>
#include <optional>

#include "core/ColorUtils.h"
#include "core/TextFormat.h"

namespace Engine {
class Text;
}

namespace Core::TextUtils {

// Once, before anything is translated.
void Initialize(std::shared_ptr<const ILocalizationProviderBase> provider);

// The text of the key in the current language, filled with the variables, between prefix and suffix. A missing key
// gives a red note without them.
std::string HandleKey(std::string_view key, const TextVariables* variables = nullptr, std::string_view prepend = {},
                      std::string_view append = {});
// The same for a text at hand. A variable may hold placeholders of its own, `{:loc:…}`; so never pass in what players
// wrote.
std::string HandleText(std::string_view text, const TextVariables* variables = nullptr, std::string_view prepend = {},
                       std::string_view append = {});

// Fills up to the number of digits on the left, in a colour of the palette if one is given.
std::string LeftPad(std::string_view value, int maxDigits, std::optional<Global::ColorEntry> color = {},
                    char fill = '0');

// The text that stands for a tag's translated name in a variable.
std::string LocalizedTag(Global::SkillType tag);

// Where the lines of a text are, or all of them together, in the text's own space. Margins are taken off, so negative
// ones enlarge. None when there is nothing to see.
struct TextBounds {
  glm::vec2 center, extents;
};
std::vector<TextBounds> GetTextBounds(const Engine::Text& text, float marginX, float marginY, bool merge);

}  // namespace Core::TextUtils
