#include "ui/kit/LocalizedFont.h"

#include "assets/ContainerManager.h"
#include "core/Localization.h"
#include "data/Messages.h"
#include "engine/scene/Needs.h"
#include "worlds/WorldManager.h"

namespace UI {

using Core::ILocalizationProvider;
using DataAccess::AssetContainers::ContainerManager;
using Managers::WorldManager;

namespace {

const Engine::Font* fontOf(std::string_view language) {
  static constexpr std::pair<std::string_view, std::string_view> fonts[] = {
      {"zh-CN", "CJK-SC"}, {"zh-TW", "CJK-TC"}, {"ja-JP", "CJK-JP"}, {"ko-KR", "CJK-KR"}};
  const auto found = std::ranges::find(fonts, language, &std::pair<std::string_view, std::string_view>::first);
  return found == std::end(fonts) ? nullptr : ContainerManager::Fonts().TryGetValue(found->second);
}

}  // namespace

static const Engine::Needs::Of<LocalizedFont> needsOfLocalizedFont([](const Engine::Needs& needs) {
  needs.Beside<Engine::Text>();
});

void LocalizedFont::Awake() {
  _tmp = &GetComponent<Engine::Text>();
  _defaultFont = _tmp->GetFont();
  _defaultSize = _tmp->GetFontSize();
  // Texts of the start scene are there before the root world, which knows the language.
  Keep(WorldManager::SubscribeWorld(Global::Worlds::ROOT, [this](Norvec::World* root) {
    _languageChosen.Dispose();
    if (!root) return;
    _languageChosen =
        root->Subscribe<Data::Messages::SetLanguage>([this](const auto& chosen) { Apply(chosen.language); });
    Refresh();
  }));
}

void LocalizedFont::Enable(bool value) {
  SetEnabled(value);
  Refresh();
}

void LocalizedFont::Refresh() {
  Apply(WorldManager::Get<ILocalizationProvider>(Global::Worlds::ROOT).CurrentLanguage());
}

void LocalizedFont::Apply(std::string_view language) {
  const Engine::Font* own = IsEnabled() ? fontOf(language) : nullptr;
  // Fonts drawn for small sizes are larger than they look, so others shrink beside them.
  constexpr float besideSmall = 0.6875f;
  const bool isSmall = own && _defaultFont && _defaultFont->name.find("Small") != std::string::npos;
  _tmp->SetFont(own ? own : _defaultFont);
  _tmp->SetFontSize(isSmall ? _defaultSize * besideSmall : _defaultSize);
}

}  // namespace UI
