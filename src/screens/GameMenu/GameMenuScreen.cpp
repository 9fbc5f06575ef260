#include "screens/GameMenu/GameMenuScreen.h"

#include "engine/loop/Loop.h"
#include "save/Decks.h"
#include "save/ProfileManager.h"
#include "session/SessionEnd.h"
#include "ui/kit/LocalizedText.h"
#include "ui/kit/TooltipTrigger.h"
#include "worlds/WorldManager.h"

namespace Screens {

using namespace Data::Messages;
using Managers::WorldManager;
using Norvec::World;
namespace Decks = Save::Decks;

// A new run needs a complete deck, as it does from the main menu. What is won can't be thrown away any more.
void GameMenuScreen::OnAfterActivation() {
  UIScreen::OnAfterActivation();
  World* game = WorldManager::GetWorld(Global::Worlds::GAME);
  const bool hasDeck = !Decks::getFullDecks(Save::getProfile()).empty(), isWon = game && Systems::isWon(*game);
  _restartButton->SetInteractable(hasDeck && !isWon, Global::UI::InteractableBits::Gameplay);
  _restartButton->GetComponent<::UI::LocalizedTooltip>().Set(hasDeck ? "" : "Characters.Tooltip.NoDecks");
}

Engine::Task<> GameMenuScreen::AskAndRestart() {
  const Engine::Task<bool> answer = ConfirmScreen::AskToStartOver(GetController());
  if (!co_await answer) co_return;
  Publish(BackCommandMessage{ScreenType::None});
  const World* game = WorldManager::GetWorld(Global::Worlds::GAME);
  if (!game || !Decks::takeFullDeck(Save::getProfile())) co_return;
  const auto level = game->Get<Data::Components::LevelInfo>();
  Publish(RestartMessage{level.levelName, level.playerParamsName});
}

Engine::Task<> GameMenuScreen::AskAndQuit() {
  const Engine::Task<bool> answer = ConfirmScreen::Ask(GetController(), Command::ExitConfirm);
  if (co_await answer) Engine::Loop::Get().Quit();
}

}  // namespace Screens
