#include "hud/Portrait.h"

#include "assets/ContainerManager.h"
#include "assets/Looks.h"
#include "core/EnumExtensions.h"

namespace Hud {

const Engine::Sprite* portraitOf(const Database::Unit* unit) {
  const auto& icons = DataAccess::AssetContainers::ContainerManager::Icons();
  const auto* face = unit ? icons.TryGetValue("Avatars", DataAccess::lookOf(*unit)) : nullptr;
  if (unit && !face) face = icons.TryGetValue("Avatars", Core::EnumExtensions::GetAvatarName(unit->unitClass()));
  return face ? face : icons.TryGetValue("Avatars", "ava-placeholder");
}

}  // namespace Hud
