#pragma once
// Sets of the player's actions, by number. Tutorials lock all of them but a few.

#include <array>
#include <span>
#include <vector>

#include "core/Global.h"

namespace InputRouting::InputActionExtensions {

namespace Ids = Global::InputActionIds;

inline constexpr std::array<int32_t, 4> navigationZone1{Ids::NavigateDownZone1, Ids::NavigateUpZone1,
                                                        Ids::NavigateLeftZone1, Ids::NavigateRightZone1};
inline constexpr std::array<int32_t, 4> navigationZone2{Ids::NavigateDownZone2, Ids::NavigateUpZone2,
                                                        Ids::NavigateLeftZone2, Ids::NavigateRightZone2};
inline constexpr std::array<int32_t, 4> navigationZone3{Ids::NavigateDownZone3, Ids::NavigateUpZone3,
                                                        Ids::NavigateLeftZone3, Ids::NavigateRightZone3};

// All others, in the order of the input map.
std::vector<int32_t> GetAllActionId(std::span<const int32_t> except, std::span<const int32_t> exceptAdditional = {});

}  // namespace InputRouting::InputActionExtensions
