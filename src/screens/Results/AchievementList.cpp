#include "screens/Results/AchievementList.h"

#include "core/TextUtils.h"
#include "hud/Portrait.h"
#include "hud/skills/SkillCard.h"
#include "save/ProfileManager.h"
#include "screens/UnlockText.h"

namespace Screens {

using Database::Achievement;
using Global::AchievementType;
using Managers::getProfile;

namespace {

bool isEarned(const Achievement& achievement) { return getProfile().achievements.Get(achievement.GetId()); }

int killsFor(const Achievement& achievement) {
  return std::min(getProfile().killCountsByClass.Get(achievement.unitType().Get()), achievement.Threshold());
}

// Skills that nobody has found yet stay a surprise, and so does what only chance brings.
bool isSecret(const Achievement& achievement) {
  if (isEarned(achievement)) return false;
  const Database::Skill* skill = achievement.skill();
  return achievement.type() == AchievementType::CreepyGoose ||
         (skill && !getProfile().unlockedSkills.Contains(skill->GetId()));
}

// The order of those that are still open: what has begun by its share, then feats of a run, and cards at the end.
float nearness(const Achievement& achievement) {
  switch (achievement.type().Get()) {
    case AchievementType::KillUnitClass:
      return static_cast<float>(killsFor(achievement)) / static_cast<float>(std::max(achievement.Threshold(), 1)) -
             0.01f;
    case AchievementType::WinLevel:  // the choice of a level tells, too
    case AchievementType::SurvivalTime:
      return -1;
    case AchievementType::ReachTagCombination:
      return -2;
    case AchievementType::ReachSkillLevel:
      return isSecret(achievement) ? -4 : -3;
    default:
      return 0;
  }
}

const Engine::Sprite* iconOf(const Achievement& achievement) {
  if (isSecret(achievement)) return Hud::iconOf(nullptr);
  if (achievement.skill()) return Hud::iconOf(achievement.skill());
  if (achievement.type() != AchievementType::KillUnitClass) return Hud::iconOf(Database::Skill::GetEntity("trophy"));
  return Hud::portraitOf(Database::Unit::FindEntity(
      [&](const Database::Unit& unit) { return unit.unitClass() == achievement.unitType().Get(); }));
}

std::string textOf(const Achievement& achievement) {
  if (isSecret(achievement)) return Core::TextUtils::HandleKey("Rewards.Secret");
  if (achievement.combination()) return unlockText(achievement);
  const AchievementType type = achievement.type();
  Core::TextVariables variables{{"count", achievement.Threshold()}};
  if (type == AchievementType::KillUnitClass) variables["kills"] = killsFor(achievement);
  if (type == AchievementType::SurvivalTime) variables["count"] = achievement.Threshold() / 60;
  if (const Database::Skill* skill = achievement.skill())
    variables["skill"] = Core::TextUtils::HandleKey("Skills.Name." + skill->locName().value_or(skill->name()));
  return Core::TextUtils::HandleKey(fmt::format("Achievements.{}", Engine::enumName(type)), &variables);
}

}  // namespace

void AchievementView::Render(const Achievement& achievement) {
  GetObject().SetActive(true);
  const bool isOwn = isEarned(achievement);
  _icon->SetSprite(iconOf(achievement));
  _text->SetText(textOf(achievement));
  _text->colour = isOwn ? _earnedColor : _openColor;
  _earned->SetActive(isOwn);
}

void AchievementList::Remember() {
  _before.emplace();
  for (const auto& [id, isOwn] : getProfile().achievements)
    if (isOwn) _before->Add(id);
}

bool AchievementList::IsNew(const Achievement& achievement) const {
  return _before && isEarned(achievement) && !_before->Contains(achievement.GetId());
}

bool AchievementList::HasNew() const {
  return std::ranges::any_of(_achievements, [this](const Achievement* row) { return IsNew(*row); });
}

void AchievementList::Render() {
  _achievements = Achievement::FindEntities([](const Achievement& row) {
    return row.type() != AchievementType::Sub && !row.excludeFromAchievements();  // those come with others
  });
  const auto placeOf = [this](const Achievement& row) {
    return std::tuple(!IsNew(row), isEarned(row), -nearness(row));
  };
  std::ranges::stable_sort(_achievements,
                           [&](const Achievement* a, const Achievement* b) { return placeOf(*a) < placeOf(*b); });
  const Core::TextVariables variables{
      {"earned", static_cast<int>(std::ranges::count_if(_achievements, [](auto* row) { return isEarned(*row); }))},
      {"all", static_cast<int>(_achievements.size())}};
  _count->SetText(Core::TextUtils::HandleKey("Achievements.Count", &variables));
  ShowPage(0);
}

void AchievementList::ShowPage(size_t page) {
  _page = page;
  const size_t first = page * _views.size();
  for (size_t i = 0; i < _views.size(); ++i) {
    if (first + i < _achievements.size()) {
      _views[i]->Render(*_achievements[first + i]);
    } else {
      _views[i]->GetObject().SetActive(false);
    }
  }
}

}  // namespace Screens
