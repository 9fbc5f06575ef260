// Permanent upgrades work as hidden skills: each run makes a row of its own for every upgrade that the player owns.

#include "database/NumberTexts.h"
#include "database/Tables.h"

namespace Database {
namespace {

constexpr std::string_view COOLDOWN = "cooldown";  // a parameter of upgrades, but a field of skills

Skill& makeSkill(Upgrade& upgrade, RowId id) {
  std::optional<float> cooldown;
  for (int i = 0; i < Upgrade::slots.count; ++i) {
    if (upgrade.Stored(Upgrade::slots.Name(i)) != COOLDOWN) continue;
    const Text text = upgrade.Stored(Upgrade::slots.Value(i));
    cooldown = readFloat(text.value_or(""));
    if (!cooldown) throw Engine::Error(fmt::format("The cooldown of upgrade {} is no number", upgrade.name()));
  }

  Skill& skill = Skill::New(id);
  skill.GetTable().Rename(skill, upgrade.name());
  skill.Store(Skill::levelField, 1);
  skill.Store(Skill::mechanicField, upgrade.mechanic().Get());
  skill.Store(Skill::tagsField, upgrade.tags().Get() | SkillType::Meta);
  skill.Store(Skill::triggertagsField, upgrade.triggertags().Get());
  skill.Store(Skill::isHiddenField, true);
  if (cooldown) skill.Store(Skill::cooldownField, *cooldown);
  for (int i = 0; i < Upgrade::slots.count; ++i) {
    const Text name = upgrade.Stored(Upgrade::slots.Name(i));
    if (name == COOLDOWN) continue;
    skill.Store(Skill::slots.Name(i), name);
    skill.Store(Skill::slots.Value(i), upgrade.Stored(Upgrade::slots.Value(i)));
  }
  if (const auto subSkills = upgrade.subSkills()) skill.Store(Skill::subSkillsField, *subSkills);
  skill.Store(Skill::locNameField, upgrade.locName());
  skill.Store(Skill::locDescriptionField, upgrade.locDescription());
  skill.Store(Skill::iconField, upgrade.icon());
  skill.InitUnmanagedParameters();
  return skill;
}

}  // namespace

// The first half of the identifier is that of the upgrade. By it a saved run finds the upgrade again.
Skill& Skill::FromUpgrade(Upgrade& upgrade) {
  RowId id = upgrade.GetId();
  do ++id.second;
  while (GetEntity(id));
  return makeSkill(upgrade, id);
}

Skill* Skill::Restore(RowId id) {
  if (Skill* skill = GetEntity(id)) return skill;
  Upgrade* upgrade = Upgrade::FindEntity([id](const Upgrade& row) { return row.GetId().first == id.first; });
  return upgrade ? &makeSkill(*upgrade, id) : nullptr;
}

}  // namespace Database
