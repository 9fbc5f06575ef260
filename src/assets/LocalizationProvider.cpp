#include "assets/LocalizationProvider.h"

#include "engine/scene/Record.h"

namespace Managers {

namespace {

constexpr std::string_view DEFAULT_CULTURE = "en-US";
const std::string FOLDER = "Data/Languages";

constexpr LocalizationProvider::Language LANGUAGES[] = {{"en-US", "English"},  {"ru-RU", "русский"},
                                                        {"zh-CN", "中文"},     {"zh-TW", "漢語"},
                                                        {"ja-JP", "日本語"},   {"ko-KR", "한국어"},
                                                        {"de-DE", "Deutsch"},  {"fr-FR", "français"},
                                                        {"it-IT", "italiano"}, {"pt-BR", "Português do Brasil"},
                                                        {"es-ES", "español"}};

}  // namespace

std::span<const LocalizationProvider::Language> LocalizationProvider::Languages() { return LANGUAGES; }

bool LocalizationProvider::SetLanguage(std::string_view locale) {
  if (locale == _current) return false;
  const std::vector<std::string> files = Engine::Assets::list<Engine::Record<Texts>>(FOLDER);
  const std::string wanted = fmt::format("{}/{}", FOLDER, locale);
  const std::string chosen(std::find(files.begin(), files.end(), wanted) == files.end() ? DEFAULT_CULTURE : locale);
  auto texts = _localizations.find(chosen);
  if (texts == _localizations.end()) {
    const auto file = Engine::Assets::load<Engine::Record<Texts>>(FOLDER + "/" + chosen);
    texts = _localizations.emplace(chosen, file->value).first;
  }
  _localization = &texts->second;
  _current = chosen;
  Core::Culture::SetCurrent(_current);
  return true;
}

bool LocalizationProvider::IsAsian() const {
  return _current == "zh-CN" || _current == "zh-TW" || _current == "ja-JP" || _current == "ko-KR";
}

const std::string* LocalizationProvider::TryGet(std::string_view key) const {
  if (!_localization) return nullptr;
  const auto found = _localization->find(std::string(key));
  return found == _localization->end() ? nullptr : &found->second;
}

}  // namespace Managers
