// Permanent upgrades work as hidden skills, with rows that are made from theirs.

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

}  // namespace

Skill& Skill::FromUpgrade(Upgrade& upgrade) {
  if (Skill* made = GetEntity(upgrade.GetId())) return *made;
  const Slots from = slotsOf<Upgrade>(), to = slotsOf<Skill>();
  std::optional<float> cooldown;
  for (int i = 0; i < from.count; ++i) {
    if (upgrade.Stored(from.Name(i)) != COOLDOWN) continue;
    const Text text = upgrade.Stored(from.Value(i));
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
  for (int i = 0; i < from.count; ++i) {
    const Text name = upgrade.Stored(from.Name(i));
    if (name == COOLDOWN) continue;
    skill.Store(to.Name(i), name);
    skill.Store(to.Value(i), upgrade.Stored(from.Value(i)));
  }
  if (const auto subSkills = upgrade.subSkills()) skill.Store(subSkillsField, *subSkills);
  skill.Store(locNameField, upgrade.locName());
  skill.Store(locDescriptionField, upgrade.locDescription());
  skill.Store(iconField, upgrade.icon());
  skill.InitUnmanagedParameters();
  return skill;
}

}  // namespace Database
