#include "screens/Settings/SettingsScreen.h"

#include "save/ProfileManager.h"

namespace Screens {

using namespace Data::Messages;
using Global::UI::Command;
using Global::UI::InteractableBits;
using Global::UI::ScreenType;

void SettingsScreen::Setup() {
  for (BaseControl* row : GetObject().GetComponentsInChildren<BaseControl>(true)) {
    _rows.emplace_back(row);
    Keep(row->Changed.Subscribe([this] { FollowChanges(); }));
  }
  Keep(_reset->Changed.Subscribe([this] { FollowChanges(); }));
}

void SettingsScreen::OnAfterActivation() {
  UIScreen::OnAfterActivation();
  _reset->GetObject().SetActive(_activatedFrom == ScreenType::MainMenu);
  _lessonsAgain->GetComponent<::UI::LocalizedTooltip>().Set("Settings.LessonsAgain.Tooltip");
}

void SettingsScreen::FollowChanges() const {
  const bool isChanged = _reset->WillErase() || std::ranges::any_of(_rows, &BaseControl::IsChanged);
  _backText->Set(isChanged ? "Settings.Discard" : "Menu.Back");
  _lessonsAgain->SetInteractable(_lessons->IsOn(), InteractableBits::Gameplay);
}

void SettingsScreen::Apply() {
  Publish(ApplySettingsMessage{});
  Go(Command::Escape);
}

void SettingsScreen::Discard() { Publish(DiscardSettingsMessage{}); }

// A key of its own, for whoever wants to stay here.
void SettingsScreen::Release(int32_t id) {
  if (id == Global::InputActionIds::Option1) Discard();
}

// After an apply there is nothing left to discard.
void SettingsScreen::OnBeforeDeactivation() {
  Discard();
  UIScreen::OnBeforeDeactivation();
}

void SettingsScreen::ResetTutorialProgress() {
  auto& profile = _rootWorld->Get<Data::Components::Profile>();
  profile.lastClosedTutorial = -1;
  Save::trySave(profile);
  _lessonsAgain->GetComponent<::UI::LocalizedTooltip>().Set("Settings.LessonsAgain.Done");
  _lessonsAgain->GetComponent<::UI::TooltipTrigger>().Focus();
}

}  // namespace Screens
