#include "core/TextUtils.h"

#include <array>
#include <unordered_map>

namespace Core {
namespace {

auto& palette() {
  static std::array<Color, Engine::enumMembers<Global::ColorEntry>.size()> colors = [] {
    std::array<Color, Engine::enumMembers<Global::ColorEntry>.size()> white;
    white.fill(Color(1));
    return white;
  }();
  return colors;
}

std::shared_ptr<const ILocalizationProviderBase> localization;

// Parsed texts are kept for good: there are as many as the language tables and templates hold.
const TextFormat& parsed(const std::string& text) {
  static std::unordered_map<std::string, TextFormat> formats;
  return formats.try_emplace(text, text).first->second;
}

}  // namespace

Color ToColor(Global::ColorEntry entry) { return palette().at(static_cast<size_t>(entry)); }
void setPaletteColor(Global::ColorEntry entry, Color color) { palette().at(static_cast<size_t>(entry)) = color; }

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
  std::string current(text);
  // What a variable brings in may have places of its own to fill.
  for (int pass = 0; pass < 4 && current.find('{') != current.npos; ++pass) {
    std::string next = parsed(current).Format(variables ? *variables : none, localization.get());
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
  const Color rgb = ToColor(*color);
  return fmt::format("<color=#{:02X}{:02X}{:02X}>{}</color>{}", byte(rgb.r), byte(rgb.g), byte(rgb.b), filling, value);
}

std::string LocalizedTag(Global::SkillType tag) { return fmt::format("{{:loc:Tags.Name.{}}}", ToString(tag)); }

}  // namespace TextUtils

}  // namespace Core
