#pragma once
// Where the player sets up the game. What he changes counts once he applies it; every other way out puts it back.

#include "ui/screens/UIScreen.h"

namespace Screens {

class SettingsScreen final : public UI::UIScreen {
 public:
  void Apply();
  void ResetTutorialProgress();  // at once: all lessons come again

 protected:
  void OnAfterActivation() override;
  void OnBeforeDeactivation() override;

 private:
  UI::Ref<UI::SceneObject> _resetProgressGO;  // between runs only

  EDITOR(SettingsScreen, UIScreen, _resetProgressGO)
  BINDABLE(SettingsScreen, UIScreen, Apply, ResetTutorialProgress)
};

}  // namespace Screens
