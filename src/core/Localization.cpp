/*
 * Keeps the writing rules of the supported languages in constant tables and a pointer to the
 * chosen one. A platform's language name goes through LanguageNameToLocale, whose results all have
 * a row in CULTURES, and from there into SetCurrent. Since the pointer moves between static rows,
 * a reference from Current stays valid but keeps the former language after a change.
 */
#include "core/Localization.h"

#include <cmath>

namespace Core {
namespace {

size_t onlyOne(double) { return 0; }
size_t oneOrMore(double count) { return count == 1 ? 0 : 1; }
size_t belowTwoOrMore(double count) { return std::abs(count) < 2 ? 0 : 1; }
// Form 0 for 1 and 21, form 1 for 2 to 4, 22 and fractions such as 1.5, form 2 for 0, 5 and 11 to
// 14. The last two digits single out the teens.
size_t russian(double count) {
  const double units = std::fmod(std::abs(count), 10), tens = std::fmod(std::abs(count), 100);
  if (units == 1 && tens != 11) return 0;
  if (count != std::floor(count) || (units >= 2 && units <= 4 && (tens < 12 || tens > 14))) return 1;
  return 2;
}

// A no-break space, so that a number isn't split between two lines.
constexpr std::string_view SPACE = "\u00a0";

// The first row is also the fallback of SetCurrent, so English has to stay in front.
constexpr Culture CULTURES[] = {
    {"en-US", '.', ",", "%", oneOrMore},       {"ru-RU", ',', SPACE, "%", russian},
    {"zh-CN", '.', ",", "%", onlyOne},         {"zh-TW", '.', ",", "%", onlyOne},
    {"ja-JP", '.', ",", "%", onlyOne},         {"ko-KR", '.', ",", "%", onlyOne},
    {"de-DE", ',', ".", "\u00a0%", oneOrMore}, {"fr-FR", ',', SPACE, "\u00a0%", belowTwoOrMore},
    {"it-IT", ',', ".", "%", oneOrMore},       {"pt-BR", ',', ".", "%", belowTwoOrMore},
    {"es-ES", ',', ".", "\u00a0%", oneOrMore},
};

constexpr std::pair<std::string_view, std::string_view> LANGUAGES[] = {
    {"english", "en-US"}, {"russian", "ru-RU"},   {"schinese", "zh-CN"}, {"tchinese", "zh-TW"},
    {"french", "fr-FR"},  {"german", "de-DE"},    {"italian", "it-IT"},  {"japanese", "ja-JP"},
    {"koreana", "ko-KR"}, {"brazilian", "pt-BR"}, {"spanish", "es-ES"},
};

constexpr Culture NONE_YET{"", '.', ",", "%", oneOrMore};
const Culture* current = &NONE_YET;

}  // namespace

std::string missingText(std::string_view key) { return "<color=#ff0000>Missing: " + std::string(key) + "</color>"; }

std::string ILocalizationProviderBase::Get(std::string_view key) const {
  const std::string* text = TryGet(key);
  return text ? *text : missingText(key);
}

std::span<const Culture> Culture::All() { return CULTURES; }
const Culture& Culture::Current() { return *current; }

void Culture::SetCurrent(std::string_view locale) {
  current = &CULTURES[0];
  for (const Culture& culture : CULTURES)
    if (culture.locale == locale) current = &culture;
}

std::string_view LanguageNameToLocale(std::string_view name) {
  for (const auto& [language, locale] : LANGUAGES)
    if (language == name) return locale;
  return "en-US";
}

}  // namespace Core
