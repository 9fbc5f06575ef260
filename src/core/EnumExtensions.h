#pragma once
// What players see or hold of some enumerations: the pictures that stand for tags and unit classes, and what a device
// can do.

#include <string>
#include <string_view>

#include "core/Global.h"

namespace Core::EnumExtensions {

// The name of a tag's picture in the sheets of tags. Tags without one of their own, and several together, share one.
std::string_view GetTagIconName(Global::SkillType tag);

// The name of a class's picture among the avatars: "burning-mage" for BurningMage.
std::string GetAvatarName(Global::UnitClass unitClass);

// Whether the player can point at things with it; InputSourceComponent says whether he does.
constexpr bool HasPointer(Global::Input::Device device) {
  return device <= (Global::Input::Device::KeyboardMouse | Global::Input::Device::Touch);
}

}  // namespace Core::EnumExtensions
