#include "input/devices/InputActionExtensions.h"

#include <algorithm>

namespace InputRouting {

using namespace Global::InputActionIds;

constexpr int32_t ACTIONS[] = {
    // Of the run.
    MoveHorizontal, MoveVertical, LookHorizontal, LookVertical, PauseOrResume, Escape, GameMenu, AutoAim,
    // Of developers.
    Save, Load, Restart, AddTokens, NewLevel, WinGame,
    // Of screens.
    NavigateUpZone1, NavigateDownZone1, NavigateLeftZone1, NavigateRightZone1, NavigateUpZone2, NavigateDownZone2,
    NavigateLeftZone2, NavigateRightZone2, NavigateUpZone3, NavigateDownZone3, NavigateLeftZone3, NavigateRightZone3,
    InteractUp, InteractDown, InteractLeft, InteractRight, InteractNext, InteractPrevious, Interact, Cancel,
    CustomInteract1, CustomInteract2, Option1, Option2, InteractUp2, InteractDown2, InteractLeft2, InteractRight2,
    InteractUp3, InteractDown3, InteractLeft3, InteractRight3};

std::vector<int32_t> InputActionExtensions::GetAllActionId(std::span<const int32_t> except,
                                                           std::span<const int32_t> exceptAdditional) {
  std::vector<int32_t> kept;
  std::ranges::copy_if(ACTIONS, std::back_inserter(kept), [&](int32_t id) {
    return std::ranges::find(except, id) == except.end() &&
           std::ranges::find(exceptAdditional, id) == exceptAdditional.end();
  });
  return kept;
}

}  // namespace InputRouting
