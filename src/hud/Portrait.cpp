#include "hud/Portrait.h"

#include "assets/ContainerManager.h"
#include "core/EnumExtensions.h"

namespace Hud {

const Engine::Sprite* portraitOf(std::optional<Global::UnitClass> unitClass) {
  const auto& icons = DataAccess::AssetContainers::ContainerManager::Icons();
  const auto* face =
      unitClass ? icons.TryGetValue("Avatars", Core::EnumExtensions::GetAvatarName(*unitClass)) : nullptr;
  return face ? face : icons.TryGetValue("Avatars", "ava-placeholder");
}

}  // namespace Hud
