#pragma once
// Gives up all progress between runs, and the run with it, but not by accident: its button has to be pressed five
// times, and the settings applied after that.

#include "data/Messages.h"
#include "ui/kit/LocalizedText.h"
#include "ui/kit/TooltipTrigger.h"

namespace Screens {

class ProgressReset final : public Engine::Component {
 public:
  void IncreasePressCount();
  void ResetVisuals();
  bool WillErase() const { return _currentPressCount >= RESET_PRESS_COUNT; }  // once the settings are applied
  Engine::Event<> Changed;

  void Awake() override;

 private:
  static constexpr int RESET_PRESS_COUNT = 5;

  void Apply();
  void Refresh();

  Engine::Ref<::UI::LocalizedText> _buttonLabelLT;
  Engine::Ref<::UI::LocalizedTooltip> _tooltipLT;
  Engine::Ref<::UI::TooltipTrigger> _tooltipTrigger;
  int _currentPressCount = 0;

  EDITOR(ProgressReset, Component, _buttonLabelLT, _tooltipLT, _tooltipTrigger)
  BINDABLE(ProgressReset, Component, IncreasePressCount, ResetVisuals)
};

}  // namespace Screens
