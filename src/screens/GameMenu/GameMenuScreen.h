#pragma once
// Where a run stands still: on with it, begin anew, settings, or leave.

#include "screens/GameMenu/ConfirmScreen.h"

namespace Screens {

class GameMenuScreen final : public UI::UIScreen {
 public:
  void Continue() { Back(); }
  void Restart() { AskAndRestart(); }
  void MainMenu();
  void Quit() { AskAndQuit(); }

 private:
  Engine::Task<> AskAndRestart();
  Engine::Task<> AskAndQuit();

  EDITOR(GameMenuScreen, UIScreen)
  BINDABLE(GameMenuScreen, UIScreen, Continue, Restart, MainMenu, Quit)
};

}  // namespace Screens
