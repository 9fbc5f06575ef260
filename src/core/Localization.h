#pragma once
// Where translated texts come from, and how the chosen language writes numbers and plurals.

#include <span>
#include <string>
#include <string_view>

namespace Core {

class ILocalizationProviderBase {
 public:
  virtual ~ILocalizationProviderBase() = default;
  // The text in the current language; null for a missing key.
  virtual const std::string* TryGet(std::string_view key) const = 0;

  // The text, or a red note that names the missing key.
  std::string Get(std::string_view key) const;
};

std::string missingText(std::string_view key);

class ILocalizationProvider : public ILocalizationProviderBase {
 public:
  // True when the language is another one than before.
  virtual bool SetLanguage(std::string_view locale) = 0;
  virtual const std::string& CurrentLanguage() const = 0;
  // Written in one of the East Asian scripts, which need fonts of their own.
  virtual bool IsAsian() const = 0;
};

// How a language writes; chosen by locale ("ru-RU"), English for others.
struct Culture {
  std::string_view locale;
  char decimalPoint;
  std::string_view groupSeparator;     // between thousands
  std::string_view percentSign;        // with the space before it, if any
  size_t (*pluralForm)(double count);  // which of a text's plural forms to take, from 0

  static std::span<const Culture> All();  // those with most players first
  static const Culture& Current();        // its locale is empty until a language is chosen
  static void SetCurrent(std::string_view locale);
};

// The locale for a language's name as platforms report it ("schinese"); "en-US" for unknown ones.
std::string_view LanguageNameToLocale(std::string_view name);

}  // namespace Core
