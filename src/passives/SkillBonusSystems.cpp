#include "passives/SkillBonusSystems.h"

#include "assets/EntityFacade.h"
#include "data/EntityExtensions.h"
#include "data/Movement.h"

namespace Systems {

ASkillBonusSystem::ASkillBonusSystem(World& world, EntitySet& skills)
    : AStandingBonusSystem(world),
      _skills(skills),
      _changes{_skills.EntityAdded.Subscribe([this](Entity skill) {
                 ForEachOf(skill.Get<Owner>().value, [&](Entity passive) {
                   if (IsFor(passive, skill)) Bend(skill, passive);
                 });
               }),
               _skills.EntityRemoved.Subscribe([this](Entity skill) {
                 ForEachOf(GetOrDefault<Owner>(skill).value, [&](Entity passive) { Unbend(skill, passive); });
               })} {}

void ASkillBonusSystem::Add(Entity passive) {
  for (const Entity skill : copyOf(_skills.GetEntities()))
    if (skill.Get<Owner>().value == passive.Get<Owner>().value && IsFor(passive, skill)) Bend(skill, passive);
}

void ASkillBonusSystem::Remove(Entity passive) {
  for (const Entity skill : copyOf(_skills.GetEntities())) Unbend(skill, passive);
}

bool sharesTags(Entity passive, Entity skill) {
  return (skill.Get<SkillType>() & passive.Get<TriggeredBy<SkillType>>().value) != SkillType::None;
}

// --- Summons

ASummonDamageSystem::ASummonDamageSystem(World& world)
    : AStandingBonusSystem(world),
      _helpers(world.GetEntities().With<ScenoComponent, RVOAgent, CreatedBy>().Without<Dying, Disposing>().SharedSet()),
      _skills(world.GetEntities().With<Attack>().Without<Disposing>().SharedMultiMap<Owner>()),
      _changes{_helpers.EntityAdded.Subscribe([this](Entity unit) {
                 for (const Entity skill : copyOf(_skills[{unit}]))
                   for (const Entity passive : copyOf(Set->GetEntities())) Strengthen(skill, passive);
               }),
               _skills.EntityAdded.Subscribe([this](Entity skill) {
                 for (const Entity passive : copyOf(Set->GetEntities())) Strengthen(skill, passive);
               })} {}

void ASummonDamageSystem::Add(Entity passive) {
  for (const Entity unit : copyOf(_helpers.GetEntities()))
    for (const Entity skill : copyOf(_skills[{unit}])) Strengthen(skill, passive);
}

void ASummonDamageSystem::Remove(Entity passive) {
  for (const Entity unit : copyOf(_helpers.GetEntities()))
    for (const Entity skill : copyOf(_skills[{unit}])) unmodify<&Attack::damage>(skill, passive);
}

void ASummonDamageSystem::Strengthen(Entity skill, Entity passive) const {
  const Entity summoner = GetOrDefault<CreatedBy>(skill.Get<Owner>().value).value;
  if (!summoner.Has<Summoner>() || summoner.Get<Owner>().value != passive.Get<Owner>().value) return;
  if (IsFor(passive, summoner) && !Core::isModified<&Attack::damage>(skill, passive))
    modifyBy<&Attack::damage>(skill, Amount::Of(passive), passive);
}

AddSkillToSummonSystem::AddSkillToSummonSystem(World& world)
    : AStandingBonusSystem(world),
      _summons(world.GetEntities().With<UnitClass>().Without<Dying, Disposing>().SharedMultiMap<Source>()),
      _skills(world.GetEntities().With<Skill>().Without<ChildSkill, Disposing>().SharedMultiMap<Owner>()),
      _changes{_summons.EntityAdded.Subscribe([this](Entity unit) {
                 ForEachOf(unit.Get<Source>().value, [&](Entity passive) { Give(unit, passive); });
               }),
               _summons.EntityRemoved.Subscribe([this](Entity unit) {
                 ForEachOf(GetOrDefault<Source>(unit).value, [&](Entity passive) { TakeBack(unit, passive); });
               })} {}

void AddSkillToSummonSystem::Add(Entity passive) {
  for (const Entity unit : copyOf(_summons[{passive.Get<Owner>().value}])) Give(unit, passive);
}

void AddSkillToSummonSystem::Remove(Entity passive) {
  for (const Entity unit : copyOf(_summons[{GetOrDefault<Owner>(passive).value}])) TakeBack(unit, passive);
}

void AddSkillToSummonSystem::Give(Entity unit, Entity passive) {
  DataAccess::EntityFacade::GetSkill(_world, Database::Skill::Require(passive.Get<RowId>()), unit, 0);
}

void AddSkillToSummonSystem::TakeBack(Entity unit, Entity passive) {
  const RowId id = passive.Get<RowId>();
  const auto skills = _skills[{unit}];
  const auto found = std::ranges::find_if(skills, [&](Entity skill) { return skill.Get<Skill>().id == id; });
  if (found != skills.end()) Entity(*found).Set<Disposing>();
}

}  // namespace Systems
