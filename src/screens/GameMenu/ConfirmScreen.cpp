#include "screens/GameMenu/ConfirmScreen.h"

#include "input/devices/Actions.h"
#include "screens/MainMenu/MainMenuScreen.h"
#include "session/SessionEnd.h"
#include "worlds/WorldManager.h"

namespace Screens {

Engine::Task<bool> ConfirmScreen::Ask(UI::UIScreenController& controller, Command question) {
  const ScreenType before = controller.GetCurrentScreen();
  controller.Do(question);
  if (controller.GetCurrentScreen() == before) co_return false;  // another question came first, in the same frame
  const Engine::Ref<ConfirmScreen> screen =
      dynamic_cast<ConfirmScreen*>(controller.GetView(controller.GetCurrentScreen()));
  while (screen && screen->_isOpen && !screen->_isConfirmed) co_await Engine::nextFrame();
  if (!screen || !screen->_isConfirmed) co_return false;
  screen->Back();
  co_return true;
}

Engine::Task<bool> ConfirmScreen::AskToStartOver(UI::UIScreenController& controller) {
  Norvec::World* run = Managers::WorldManager::GetWorld(Global::Worlds::GAME);
  if (run ? Systems::isDecided(*run) : !MainMenuScreen::CanContinue()) co_return true;
  const Engine::Task<bool> answer = Ask(controller, Command::RestartConfirm);
  co_return co_await answer;
}

void ConfirmScreen::OnAfterActivation() {
  _isOpen = true;
  _isConfirmed = false;
  _inputWorld->Set(InputRouting::Question{});
  UIScreen::OnAfterActivation();
}

void ConfirmScreen::OnBeforeDeactivation() {
  _isOpen = false;
  _inputWorld->Remove<InputRouting::Question>();
  UIScreen::OnBeforeDeactivation();
}

}  // namespace Screens
