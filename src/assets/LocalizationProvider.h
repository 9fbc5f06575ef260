#pragma once
// The game's texts, by key, from one file a language: content/Data/Languages/<locale>.json. A language is read when it
// is first chosen; one without a file, or with a broken one, gives way to English, and so does a text that it lacks.

#include <map>
#include <memory>
#include <vector>

#include "core/Localization.h"

namespace DataAccess {

class LocalizationProvider final : public Core::ILocalizationProvider {
 public:
  struct Language {
    std::string locale, name;  // the name as its speakers write it: the text Language.Name of its file
  };
  static std::vector<Language> Languages();  // as they are offered; all files are read for that

  bool SetLanguage(std::string_view locale) override;
  const std::string& CurrentLanguage() const override { return _current; }
  bool IsAsian() const override;
  const std::string* TryGet(std::string_view key) const override;

 private:
  using Texts = std::map<std::string, std::string>;

  // Null when there is no file, or none that can be read.
  static std::shared_ptr<const Texts> TryRead(const std::string& address);

  std::shared_ptr<const Texts> _localization, _english;
  std::string _current;
};

}  // namespace DataAccess
