#include "hud/Portrait.h"

#include "assets/ContainerManager.h"
#include "core/EnumExtensions.h"

namespace Hud {

const Engine::Sprite* portraitOf(const Database::Unit* unit) {
  const auto& icons = DataAccess::AssetContainers::ContainerManager::Icons();
  const auto* face =
      unit ? icons.TryGetValue("Avatars", unit->name()) : nullptr;  // of those who have a look of their own
  if (unit && !face) face = icons.TryGetValue("Avatars", Core::EnumExtensions::GetAvatarName(unit->unitClass()));
  return face ? face : icons.TryGetValue("Avatars", "ava-placeholder");
}

}  // namespace Hud
