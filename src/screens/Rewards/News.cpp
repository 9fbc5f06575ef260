#include "screens/Rewards/News.h"

#include "core/TextUtils.h"
#include "database/Levels.h"
#include "hud/Portrait.h"
#include "hud/skills/SkillCard.h"
#include "save/Upgrades.h"
#include "screens/MapChoice/MapChoiceBottomHeader.h"

namespace Screens {

using Core::TextUtils::HandleKey;
using Data::Components::Profile;
using Database::Level;
using Database::PlayerParameters;
using Database::Upgrade;

namespace {

News newsOf(const Level& level) {
  const bool isEndless = Database::IsEndless(level);
  const Core::TextVariables number{{"value", level.name()}};
  return {.picture = portraitOfBoss(level),
          .title = HandleKey("Maps.Name." + (isEndless ? "Endless" : level.name())),
          .text = HandleKey(isEndless ? "RewardOverlay.Endless" : "RewardOverlay.Level", &number)};
}

News newsOf(const PlayerParameters& quib) {
  return {.picture = Hud::portraitOf(quib.unit_()),
          .title = HandleKey("Characters.Name." + quib.name()),
          .text = HandleKey("RewardOverlay.Creature")};
}

News newsOf(Upgrade& upgrade) {
  return {.picture = Hud::iconOf(upgrade),
          .title = HandleKey("Upgrades.Name." + upgrade.locName().value_or(""), &upgrade.GetLocalizationParameters()),
          .text = HandleKey("RewardOverlay.Upgrade")};
}

// Calls visit(row) for all that an achievement has opened.
template <class Visit>
void forEachOpen(const Profile& profile, Visit visit) {
  const auto isOpen = [&](const Database::Achievement* condition) {
    return condition && profile.achievements.Get(condition->GetId());
  };
  Level::ForEachEntity([&](Level& row) {
    if (!row.disabled() && isOpen(row.unlockCondition())) visit(row);
  });
  PlayerParameters::ForEachEntity([&](PlayerParameters& row) {
    if (row.enabled() && isOpen(row.unlockCondition())) visit(row);
  });
  Upgrade::ForEachEntity([&](Upgrade& row) {
    if (row.level() == 1 && row.platform() != Database::EXCLUDED_PLATFORM && isOpen(row.unlockCondition())) visit(row);
  });
}

}  // namespace

void Unlocks::Remember(const Profile& profile) {
  _before = {};
  forEachOpen(profile, [this](auto& row) { _before.Add(row.GetId()); });
}

std::vector<News> Unlocks::Since(const Profile& profile) const {
  std::vector<News> found;
  forEachOpen(profile, [&](auto& row) {
    if (!_before.Contains(row.GetId())) found.push_back(newsOf(row));
  });
  return found;
}

Marks findMarks(const Profile& profile) {
  Marks marks;
  forEachOpen(profile, [&](auto& row) {
    if (profile.newUnlockedMetaSkills.Contains(row.GetId()))
      (std::is_same_v<decltype(row), Upgrade&> ? marks.toBuy : marks.toPlay) = true;
  });
  // Those that anybody may buy from the start are news once there are coins for them.
  Upgrade::ForEachEntity([&](Upgrade& row) {
    marks.toBuy |= row.level() == 1 && row.platform() != Database::EXCLUDED_PLATFORM &&
                   profile.newUnlockedMetaSkills.Contains(row.GetId()) && Save::Upgrades::canBuy(profile, row);
  });
  for (const Engine::RowId skill : profile.newUnlockedSkills) marks.toUse |= profile.unlockedSkills.Contains(skill);
  return marks;
}

}  // namespace Screens
