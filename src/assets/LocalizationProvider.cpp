#include "assets/LocalizationProvider.h"

#include "engine/Log.h"
#include "engine/scene/Record.h"

namespace Managers {

namespace {

constexpr std::string_view DEFAULT_CULTURE = "en-US";
constexpr std::string_view FOLDER = "Data/Languages";

constexpr LocalizationProvider::Language LANGUAGES[] = {{"en-US", "English"},  {"ru-RU", "русский"},
                                                        {"zh-CN", "简体中文"}, {"zh-TW", "繁體中文"},
                                                        {"ja-JP", "日本語"},   {"ko-KR", "한국어"},
                                                        {"de-DE", "Deutsch"},  {"fr-FR", "français"},
                                                        {"it-IT", "italiano"}, {"pt-BR", "Português do Brasil"},
                                                        {"es-ES", "español"}};

}  // namespace

std::span<const LocalizationProvider::Language> LocalizationProvider::Languages() { return LANGUAGES; }

std::shared_ptr<const LocalizationProvider::Texts> LocalizationProvider::TryRead(const std::string& address) {
  try {
    const auto file = Engine::Assets::tryLoad<Engine::Record<Texts>>(address);
    return file ? std::shared_ptr<const Texts>(file, &file->value) : nullptr;
  } catch (const Engine::ContentError& error) {
    Engine::Log::exception(error);
    return nullptr;
  }
}

bool LocalizationProvider::SetLanguage(std::string_view locale) {
  if (locale == _current) return false;
  std::string chosen(locale);
  std::shared_ptr<const Texts> texts = TryRead(fmt::format("{}/{}", FOLDER, chosen));
  if (!texts) {
    chosen = DEFAULT_CULTURE;
    const auto english = Engine::Assets::load<Engine::Record<Texts>>(fmt::format("{}/{}", FOLDER, chosen));
    texts = {english, &english->value};
  }
  _localization = std::move(texts);
  _english = TryRead(fmt::format("{}/{}", FOLDER, DEFAULT_CULTURE));
  _current = std::move(chosen);
  Core::Culture::SetCurrent(_current);
  return true;
}

bool LocalizationProvider::IsAsian() const {
  return _current == "zh-CN" || _current == "zh-TW" || _current == "ja-JP" || _current == "ko-KR";
}

const std::string* LocalizationProvider::TryGet(std::string_view key) const {
  const std::string name(key);
  for (const Texts* texts : {_localization.get(), _english.get()}) {
    if (!texts) continue;
    if (const auto found = texts->find(name); found != texts->end()) return &found->second;
  }
  return nullptr;
}

}  // namespace Managers
