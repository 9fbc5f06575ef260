#include "screens/Settings/SettingsScreen.h"

#include "data/Persistence.h"

namespace Screens {

using namespace Data::Messages;
using Global::UI::Command;
using Global::UI::ScreenType;

void SettingsScreen::Setup() {
  for (BaseControl* row : GetObject().GetComponentsInChildren<BaseControl>(true)) {
    _rows.emplace_back(row);
    Keep(row->Changed.Subscribe([this] { NameWayBack(); }));
  }
  Keep(_reset->Changed.Subscribe([this] { NameWayBack(); }));
}

void SettingsScreen::OnAfterActivation() {
  UIScreen::OnAfterActivation();
  _reset->GetObject().SetActive(_activatedFrom == ScreenType::MainMenu);
  _lessonsTooltip->Set("Settings.LessonsAgain.Tooltip");
}

void SettingsScreen::NameWayBack() const {
  const bool isChanged = _reset->WillErase() || std::ranges::any_of(_rows, &BaseControl::IsChanged);
  _backText->Set(isChanged ? "Settings.Discard" : "Menu.Back");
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
  _lessonsTooltip->Set("Settings.LessonsAgain.Done");
  _lessonsTooltip->GetComponent<::UI::TooltipTrigger>()->Focus();
}

}  // namespace Screens
