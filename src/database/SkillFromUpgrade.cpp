// Permanent upgrades work as hidden skills: each run makes a row of its own for every upgrade that the player owns.

#include "database/NumberTexts.h"
#include "database/Tables.h"

namespace Database {
namespace {

constexpr std::string_view COOLDOWN = "cooldown";  // a parameter of upgrades, but a field of skills

// Named parameters of a table, a name and a value each.
struct Slots {
  int first, count;

  Field<Text> Name(int i) const { return {first + 2 * i}; }
  Field<Text> Value(int i) const { return {first + 2 * i + 1}; }
};

template <class T>
Slots slotsOf() {
  return {T::MetaDefault()->FindField("paramName1").value(), T::PARAMETER_COUNT};
}

Skill& makeSkill(Upgrade& upgrade, RowId id) {
  const Slots from = slotsOf<Upgrade>(), to = slotsOf<Skill>();
  std::optional<float> cooldown;
  for (int i = 0; i < from.count; ++i) {
    if (upgrade.Stored(from.Name(i)) != COOLDOWN) continue;
    const Text text = upgrade.Stored(from.Value(i));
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
  for (int i = 0; i < from.count; ++i) {
    const Text name = upgrade.Stored(from.Name(i));
    if (name == COOLDOWN) continue;
    skill.Store(to.Name(i), name);
    skill.Store(to.Value(i), upgrade.Stored(from.Value(i)));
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
