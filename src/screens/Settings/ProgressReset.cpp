#include "screens/Settings/ProgressReset.h"

#include "save/ProfileManager.h"
#include "worlds/WorldManager.h"

namespace Screens {

using namespace Data::Messages;
using Managers::WorldManager;
namespace Worlds = Global::Worlds;

void ProgressReset::Awake() {
  Norvec::World& input = *WorldManager::GetWorld(Worlds::INPUT);
  Keep(input.Subscribe<ApplySettingsMessage>([this](auto&) { Apply(); }));
  Keep(input.Subscribe<DiscardSettingsMessage>([this](auto&) { ResetVisuals(); }));
}

void ProgressReset::IncreasePressCount() {
  ++_currentPressCount;
  Refresh();
  _tooltipTrigger->Focus();
}

void ProgressReset::ResetVisuals() {
  if (std::exchange(_currentPressCount, 0) > 0) Refresh();
}

void ProgressReset::Apply() {
  if (WillErase()) {
    WorldManager::GetWorld(Worlds::INPUT)->Publish(DestroySessionMessage{});
    Save::getProfile().Manager->Reset();
    Save::trySave(Save::getProfile());  // or whoever is killed soon has all of it again
  }
  ResetVisuals();
}

void ProgressReset::Refresh() {
  const int left = RESET_PRESS_COUNT - _currentPressCount;
  _buttonLabelLT->Set(left > 0 ? "Settings.ProgressReset.Default" : "Settings.ProgressReset.PressedEnough");
  _tooltipLT->SetVar("pressesLeft", left);
  _tooltipLT->Set(left <= 0                 ? "Settings.ProgressReset.Tooltip.PressedEnough"
                  : _currentPressCount == 0 ? "Settings.ProgressReset.Tooltip.Default"
                                            : "Settings.ProgressReset.Tooltip.PressesLeft");
  Changed();
}

}  // namespace Screens
