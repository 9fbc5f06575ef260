#include "assets/SkillBackgroundSpriteSet.h"

#include "assets/ContainerManager.h"

namespace DataAccess::AssetContainers::Utils {
namespace {

constexpr std::array<std::string_view, 3> SHEETS{"CardHolders", "DisabledCardHolders", "DeckBuilderCardHolders"};
constexpr std::string_view QUALITIES = "dcbas";

const Engine::Sprite* find(SkillBackgroundSpriteSet::Kind kind, std::string_view name) {
  return ContainerManager::Icons().TryGetValue(SHEETS.at(static_cast<size_t>(kind)), name);
}

}  // namespace

SkillBackgroundSpriteSet::SkillBackgroundSpriteSet(Kind kind, int quality) {
  const char letter = QUALITIES.at(static_cast<size_t>(quality - 1));
  const auto holder = [&](std::string_view state) {
    return find(kind, fmt::format("{}-card-holder-{}", letter, state));
  };
  active = holder("active");
  disabled = holder("disabled");
  locked = holder("locked");
  hidden = holder("hidden");
  states = {holder("hover"), holder("pressed"), holder("selected"), disabled};
  const Engine::Sprite* added = holder("addeddb-selected");
  disabledStates = {added, holder("addeddb-pressed"), added, disabled};
  const Engine::Sprite* lockedSelected = holder("lockeddb-selected");
  lockedStates = {lockedSelected, lockedSelected, lockedSelected, nullptr};
}

const Engine::Sprite* SkillBackgroundSpriteSet::GetLockedSprite(Kind kind, int level) {
  if (level != 2 && level != 4 && level != 6 && level != 8)
    throw Engine::ArgumentError(fmt::format("There is no icon for a card becoming available at level {}", level));
  return find(kind, fmt::format("locked-{}-active", level));
}

}  // namespace DataAccess::AssetContainers::Utils
