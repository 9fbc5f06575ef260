#include "screens/GameMenu/GameMenuScreen.h"

#include "engine/loop/Loop.h"
#include "worlds/WorldManager.h"

namespace Screens {

using namespace Data::Messages;

void GameMenuScreen::MainMenu() { Publish(CommandMessage{Command::MainMenu}); }

Engine::Task<> GameMenuScreen::AskAndRestart() {
  const Engine::Task<bool> answer = ConfirmScreen::Ask(GetController(), Command::RestartConfirm);
  if (!co_await answer) co_return;
  Publish(BackCommandMessage{ScreenType::None});
  const Norvec::World* game = Managers::WorldManager::GetWorld(Global::Worlds::GAME);
  if (!game) co_return;
  const auto level = game->Get<Data::Components::LevelInfo>();
  Publish(RestartMessage{level.levelName, level.playerParamsName});
}

Engine::Task<> GameMenuScreen::AskAndQuit() {
  const Engine::Task<bool> answer = ConfirmScreen::Ask(GetController(), Command::ExitConfirm);
  if (co_await answer) Engine::Loop::Get().Quit();
}

}  // namespace Screens
