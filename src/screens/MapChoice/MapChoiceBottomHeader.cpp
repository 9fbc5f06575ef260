#include "screens/MapChoice/MapChoiceBottomHeader.h"

#include "assets/ContainerManager.h"
#include "assets/EntityFacade.h"
#include "assets/Looks.h"
#include "core/TextUtils.h"
#include "database/Levels.h"
#include "engine/canvas/Palette.h"
#include "hud/Portrait.h"
#include "platform/Services.h"
#include "save/ProfileManager.h"
#include "screens/NewGameScreen.h"
#include "ui/Numbers.h"
#include "worlds/WorldManager.h"

namespace Screens {

using Core::TextUtils::HandleKey;
using Database::Level;
using Global::UI::InteractableBits;
using Managers::WorldManager;

const Engine::Sprite* portraitOfBoss(const Level& level) {
  const bool isEndless = Database::IsEndless(level);
  return isEndless ? DataAccess::AssetContainers::ContainerManager::Icons().TryGetValue("Avatars", "endless")
                   : Hud::portraitOf(Database::GetBoss(level));
}

void MapChoiceBottomHeader::Setup(bool hasLeaderboard) { _leaderboardButton->GetObject().SetActive(hasLeaderboard); }

void MapChoiceBottomHeader::Render(const Level& level, bool isUnlocked) {
  const bool isEndless = Database::IsEndless(level);
  _levelNumberText->SetText(isEndless ? Global::Symbols::INFINITE : level.name());
  _bossWrapper->SetActive(!isEndless);
  _endlessWrapper->SetActive(isEndless);
  isEndless ? RenderStanding() : RenderBoss(level, isUnlocked);
}

void MapChoiceBottomHeader::RenderBoss(const Level& level, bool isUnlocked) {
  const Database::Unit* unit = Database::GetBoss(level);
  _bossIconImg->SetSprite(Hud::portraitOf(isUnlocked ? unit : nullptr));
  if (unit) {
    _bossFigure->SetClips(DataAccess::clipsOf(*unit));
    _bossFigure->Play("idle");
  }
  _bossFigure->GetComponent<Engine::Image>().colour = isUnlocked ? glm::vec4(1) : SILHOUETTE;
  const auto name = isUnlocked ? Database::GetBossName(level) : std::nullopt;
  _bossNameText->SetText(HandleKey(name.value_or("Maps.Locked.Title")));
  _bossNameText->GetComponent<Engine::PaletteColour>().SetEntry(isUnlocked ? "txt_timer_bossname"
                                                                           : "txt_pup_upgrade_desc_disabled");
}

void MapChoiceBottomHeader::RenderStanding() {
  const auto& profile = Save::getProfile();
  const bool hasScore = profile.survivalPoints >= 1;
  const bool isSignedIn = WorldManager::Get<Platforms::IUserManager>(Global::Worlds::ROOT).IsInitialized();
  const Core::TextVariables score{{"value", profile.survivalPoints}};
  const Core::TextVariables platform{{"platform", WorldManager::Get<Data::IPlatform>(Global::Worlds::ROOT).Name()}};

  _currentRecordText->GetObject().SetActive(hasScore);
  _currentRecordText->SetText(HandleKey("Maps.Endless.Record", &score));
  _positionWrapper->SetActive(isSignedIn && hasScore);
  _noDataWrapper->SetActive(!isSignedIn || !hasScore);
  _noDataText->SetText(
      HandleKey(isSignedIn ? "Maps.Endless.Locked.Header.Tooltip" : "Maps.Endless.LoginDisabled.Tooltip", &platform));

  const int place = profile.survivalPosition;
  const auto rank = static_cast<size_t>(place >= 1 && place <= 3 ? place - 1 : 3);
  _wreathImage->SetSprite(_wreaths.at(rank).sprite);
  _positionText->SetText(place > 0 ? UI::grouped(place) : "...");
  _positionText->colour = _wreaths.at(rank).colour;

  _leaderboardButton->SetInteractable(isSignedIn && hasScore, InteractableBits::Gameplay);
  auto& tooltip = _leaderboardButton->GetComponent<UI::LocalizedTooltip>();
  tooltip.SetVar("platform", platform.at("platform"));
  tooltip.Set(!isSignedIn ? "Maps.Endless.LoginDisabled.Tooltip"
              : hasScore  ? "Maps.Endless.Cup.Tooltip"
                          : "Maps.Endless.Locked.Cup.Tooltip");
}

}  // namespace Screens
