#pragma once
// Where the player sets up the game. What he changes counts once he applies it; every other way out puts it back.

#include "screens/Settings/ProgressReset.h"
#include "screens/Settings/SettingControls.h"
#include "ui/kit/CButton.h"
#include "ui/screens/UIScreen.h"

namespace Screens {

class SettingsScreen final : public UI::UIScreen {
 public:
  void Apply();
  void Discard();
  void HideApplyButtons(bool hidden) { _applyGO->SetActive(!hidden); }
  void ResetTutorialProgress();  // at once: all lessons come again
  void Release(int32_t id) override;

 protected:
  void Setup() override;
  void OnAfterActivation() override;
  void OnBeforeDeactivation() override;

 private:
  void FollowChanges() const;

  UI::Ref<UI::SceneObject> _applyGO;
  UI::Ref<ProgressReset> _reset;  // between runs only
  UI::Ref<UI::LocalizedText> _backText;
  UI::Ref<UI::CToggle> _lessons;
  UI::Ref<UI::CButton> _lessonsAgain;

  std::vector<UI::Ref<BaseControl>> _rows;

  EDITOR(SettingsScreen, UIScreen, _applyGO, _reset, _backText, _lessons, _lessonsAgain)
  BINDABLE(SettingsScreen, UIScreen, Apply, Discard, HideApplyButtons, ResetTutorialProgress)
};

}  // namespace Screens
