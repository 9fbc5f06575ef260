// Permanent upgrades work as hidden skills, with rows that are made from theirs.

#include "database/NumberTexts.h"
#include "database/Tables.h"

namespace Database {
namespace {

constexpr std::string_view COOLDOWN = "cooldown";  // a parameter of upgrades, but a field of skills

}  // namespace

Skill& Skill::FromUpgrade(Upgrade& upgrade) {
  if (Skill* made = GetEntity(upgrade.GetId())) return *made;
  std::optional<float> cooldown;
  for (int i = 0; i < Upgrade::slots.count; ++i) {
    if (upgrade.Stored(Upgrade::slots.Name(i)) != COOLDOWN) continue;
    const Text text = upgrade.Stored(Upgrade::slots.Value(i));
    cooldown = readFloat(text.value_or(""));
    if (!cooldown) throw Engine::Error(fmt::format("The cooldown of upgrade {} is no number", upgrade.name()));
  }

  Skill& skill = New(upgrade.GetId());
  skill.GetTable().Rename(skill, upgrade.name());
  skill.Store(levelField, 1);
  skill.Store(mechanicField, upgrade.mechanic().Get());
  skill.Store(tagsField, upgrade.tags().Get() | SkillType::Meta);
  skill.Store(triggertagsField, upgrade.triggertags().Get());
  skill.Store(isHiddenField, true);
  if (cooldown) skill.Store(cooldownField, *cooldown);
  for (int i = 0; i < Upgrade::slots.count; ++i) {
    const Text name = upgrade.Stored(Upgrade::slots.Name(i));
    if (name == COOLDOWN) continue;
    skill.Store(slots.Name(i), name);
    skill.Store(slots.Value(i), upgrade.Stored(Upgrade::slots.Value(i)));
  }
  if (const auto subSkills = upgrade.subSkills()) skill.Store(subSkillsField, *subSkills);
  skill.Store(locNameField, upgrade.locName());
  skill.Store(locDescriptionField, upgrade.locDescription());
  skill.Store(iconField, upgrade.icon());
  skill.InitUnmanagedParameters();
  return skill;
}

}  // namespace Database
