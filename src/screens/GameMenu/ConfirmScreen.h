#pragma once
// A question with two answers. Whoever asks waits for the answer; every way out but "yes" means no.
//
//   const Engine::Task<bool> answer = ConfirmScreen::Ask(GetController(), Command::ExitConfirm);
//   if (co_await answer) Engine::Loop::Get().Quit();  // GCC 12 destroys a task without a name twice

#include "engine/loop/Task.h"
#include "ui/screens/UIScreenController.h"

namespace Screens {

using Global::UI::Command;
using Global::UI::ScreenType;

class ConfirmScreen final : public UI::UIScreen {
 public:
  // The command leads from the current screen to the question. That has closed again when the answer comes.
  static Engine::Task<bool> Ask(UI::UIScreenController& controller, Command question);
  // Whether another run may begin: asks whenever one would be lost. Those that are decided come to their results first.
  static Engine::Task<bool> AskToStartOver(UI::UIScreenController& controller);

  void Confirm() { _isConfirmed = true; }

 protected:
  void OnAfterActivation() override;
  void OnBeforeDeactivation() override;

 private:
  bool _isOpen = false, _isConfirmed = false;

  EDITOR(ConfirmScreen, UIScreen)
  BINDABLE(ConfirmScreen, UIScreen, Confirm)
};

}  // namespace Screens
