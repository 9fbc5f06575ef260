#include "screens/Settings/SettingsScreen.h"

#include "data/Persistence.h"

namespace Screens {

using namespace Data::Messages;
using Global::UI::Command;
using Global::UI::ScreenType;

void SettingsScreen::OnAfterActivation() {
  UIScreen::OnAfterActivation();
  _resetProgressGO->SetActive(_activatedFrom == ScreenType::MainMenu);
}

void SettingsScreen::Apply() {
  Publish(ApplySettingsMessage{});
  Publish(CommandMessage{Command::Escape});
}

// After an apply there is nothing left to discard.
void SettingsScreen::OnBeforeDeactivation() {
  Publish(DiscardSettingsMessage{});
  UIScreen::OnBeforeDeactivation();
}

void SettingsScreen::ResetTutorialProgress() {
  auto& profile = _rootWorld->Get<Data::Components::Profile>();
  profile.lastClosedTutorial = -1;
  profile.Manager->Save(true);
}

}  // namespace Screens
