#pragma once
// The screens of the game, and how one asks for them. A new screen adds its name here; few files know all of them.

#include "data/Messages.h"

namespace Global::UI {

// clang-format off
ENUM(Command, None, Back, Escape, Settings, MainMenu, EndGame, Upgrades, CharacterChoice, MapChoice, Help, DeckBuilder,
     Rewards, Shop, RewardOverlay, GameMenu, Leaderboard, WaitActionScreen, ExitConfirm, RestartConfirm,
     LeaderboardPopup)
ENUM(ScreenType, None, MainMenu, GameMenu, Settings, Shop, EndGame, Tooltip, Upgrades, CharacterChoice, MapChoice, Help,
     DeckBuilder, Rewards, RewardOverlay, HUD, Leaderboard, WaitActionScreen, ExitConfirm, RestartConfirm,
     LeaderboardPopup)

}  // namespace Global::UI

namespace Data {

namespace Messages::System::UI {
using Global::UI::ScreenType;
struct ActiveScreenMessage { ScreenType screen{}; };
struct AfterScreenActivatedMessage { ScreenType screen{}; };
struct AfterScreenShownMessage { ScreenType screen{}; };
struct BeforeScreenDeactivatedMessage { ScreenType screen{}; };
struct BeforeScreenHiddenMessage { ScreenType screen{}; };
struct BackCommandMessage { ScreenType screen{}; };
struct CommandMessage { Global::UI::Command command{}; };
struct LevelOfferedMessage { std::string levelName; };  // the player looks at it, and may begin a run there

namespace Contexts {  // each names the screen whose context it means
struct LockUIContextMessage { ScreenType identity{}; };
struct UnlockUIContextMessage { ScreenType identity{}; };
struct LockUIContextNavigationMessage { ScreenType identity{}; };
struct UnlockUIContextNavigationMessage { ScreenType identity{}; };
// Where a ground is given, keys and pads go only to what stands on it.
struct LockUIContextInputMessage {
  ScreenType identity{}; std::vector<int32_t> ids; Engine::Ref<const Engine::SceneObject> ground;
};
struct UnlockUIContextInputMessage { ScreenType identity{}; std::vector<int32_t> ids; };
}  // namespace Contexts
using namespace Contexts;
}  // namespace Messages::System::UI
// clang-format on

namespace Components::Visuals {

// What the screen controller knows of a screen.
struct UIScreen {
  Global::UI::ScreenType identity{};
  bool active = false, shown = false, enabled = false, modal = false;
};

}  // namespace Components::Visuals

}  // namespace Data
