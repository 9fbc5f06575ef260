#include "core/TextUtils.h"

#include <unordered_map>

#include "engine/canvas/Text.h"

namespace Core {
namespace {

std::shared_ptr<const ILocalizationProviderBase> localization;

// Parsed texts are kept for good: there are as many as the language tables and templates hold.
const TextFormat& parsed(const std::string& text) {
  static std::unordered_map<std::string, TextFormat> formats;
  return formats.try_emplace(text, text).first->second;
}

}  // namespace

namespace TextUtils {

void Initialize(std::shared_ptr<const ILocalizationProviderBase> provider) { localization = std::move(provider); }

std::string HandleKey(std::string_view key, const TextVariables* variables, std::string_view prepend,
                      std::string_view append) {
  const std::string* text = localization ? localization->TryGet(key) : nullptr;
  return text ? HandleText(*text, variables, prepend, append) : missingText(key);
}

std::string HandleText(std::string_view text, const TextVariables* variables, std::string_view prepend,
                       std::string_view append) {
  static const TextVariables none;
  const TextVariables& given = variables ? *variables : none;
  std::string current(text);
  // What a variable brings in may have places of its own to fill. With values in it, such a text is not worth keeping.
  for (int pass = 0; pass < 4 && current.find('{') != current.npos; ++pass) {
    std::string next = pass == 0 ? parsed(current).Format(given, localization.get())
                                 : TextFormat(current).Format(given, localization.get());
    if (next == current) break;
    current = std::move(next);
  }
  return std::string(prepend) + current + std::string(append);
}

std::string LeftPad(std::string_view value, int maxDigits, std::optional<Global::ColorEntry> color, char fill) {
  const int missing = maxDigits - static_cast<int>(value.size());
  if (missing <= 0) return std::string(value);
  const std::string filling(static_cast<size_t>(missing), fill);
  if (!color) return filling + std::string(value);
  const auto byte = [](float part) { return static_cast<int>(std::nearbyint(std::clamp(part, 0.f, 1.f) * 255)); };
  const Color rgb = ColorUtils::ToColor(*color);
  return fmt::format("<color=#{:02X}{:02X}{:02X}>{}</color>{}", byte(rgb.r), byte(rgb.g), byte(rgb.b), filling, value);
}

std::vector<TextBounds> GetTextBounds(const Engine::Text& text, float marginX, float marginY, bool merge) {
  struct Box {
    glm::vec2 low, high;
  };
  std::vector<Box> lines;
  int line = -1;
  for (const Engine::TextLayout::Character& character : text.GetLayout().GetCharacters()) {
    if (character.page != text.GetPage()) continue;
    const Box box{{character.left, character.descender}, {character.right, character.ascender}};
    if (std::exchange(line, character.line) != character.line) {
      lines.push_back(box);
    } else {
      lines.back() = {{lines.back().low.x, std::min(lines.back().low.y, box.low.y)},
                      {box.high.x, std::max(lines.back().high.y, box.high.y)}};
    }
  }

  const glm::vec2 taken(marginX, marginY);
  const glm::vec2 origin(text.GetRect().GetArea());
  const auto boundsOf = [&](const Box& box, glm::vec2 wider) {
    return TextBounds{origin + (box.low + box.high) * 0.5f, (box.high - box.low - taken + wider) * 0.5f};
  };
  std::vector<TextBounds> bounds;
  if (merge && lines.size() > 1) {
    Box all = lines.front();
    for (const Box& each : lines) all = {min(all.low, each.low), max(all.high, each.high)};
    const glm::vec4 margins = text.GetMargins();
    bounds.push_back(boundsOf(all, {margins.x + margins.z, margins.y + margins.w}));
  } else {
    for (const Box& each : lines) bounds.push_back(boundsOf(each, {0, 0}));
  }
  return bounds;
}

std::string LocalizedTag(Global::SkillType tag) { return fmt::format("{{:loc:Tags.Name.{}}}", ToString(tag)); }

}  // namespace TextUtils

}  // namespace Core
