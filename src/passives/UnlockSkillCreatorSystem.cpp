#include "passives/UnlockSkillCreatorSystem.h"

#include "assets/Factories.h"
#include "data/Persistence.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Managers::WorldManager;

UnlockSkillCreatorSystem::UnlockSkillCreatorSystem(World& world)
    : _world(world),
      _tags(WorldManager::Get<SkillTagManager>(Worlds::ROOT)),
      _conditions(
          world.GetEntities().With<UnlockCondition, TagCondition, SkillType>().Without<Unlocked, Disposing>().AsSet()),
      _secrets(world.GetEntities()
                   .With<UnlockContainer, Markable<RowId, Skill>>()
                   .Without<Constructing, Disposing>()
                   .AsSet()),
      _players(world.GetEntities().With<PlayerComponent>().Without<Dying, Disposing>().AsSet()),
      _granted(
          world.GetEntities().With<Skill, Hidden, Unlocked>().Without<Constructing, ChildSkill, Disposing>().AsSet()),
      _newTags(_tags.UniqueTagsAdded.Subscribe([this](Entity, const Skill&, const Tags& tags) { OnTags(tags); })) {}

void UnlockSkillCreatorSystem::OnTags(const Tags& tags) {
  for (const Entity condition : copyOf(_conditions->GetEntities())) {
    const SkillType tag = condition.Get<SkillType>();
    const TagCondition& wanted = condition.Get<TagCondition>();
    if (std::ranges::find(tags, tag) == tags.end() || _tags.GetTagCount(tag, wanted.minLevel) < wanted.count) continue;
    condition.Set<Unlocked>();
    Unlock(condition.Get<UnlockCondition>().id);
  }
}

void UnlockSkillCreatorSystem::Unlock(RowId condition) {
  for (const Entity secret : copyOf(_secrets->GetEntities())) {
    auto& open = secret.Get<UnlockContainer>().unlockIds;
    if (!open.Remove(condition) || open.Count() > 0 || _players->Count() == 0) continue;
    Grant(secret.Get<Markable<RowId, Skill>>().value, _players->GetEntities()[0]);
    secret.Set<Disposing>();
  }
}

void UnlockSkillCreatorSystem::Grant(RowId id, Entity player) {
  Database::Skill& row = Database::Skill::Require(id);
  int place = _granted->Count();
  for (const Entity old : copyOf(_granted->GetEntities())) {
    const Skill& skill = old.Get<Skill>();
    if (skill.name != row.name()) continue;
    if (skill.level >= row.level()) return;  // two levels came at once
    place = old.Get<SortingOrder>().value;
    old.Set<Disposing>();
  }
  DataAccess::SkillFactory::Create(row, _world, player, place, [](Entity skill) {
    skill.Set<Hidden>();
    skill.Set<Unlocked>();
  });
  auto& profile = WorldManager::Get<Profile>(Worlds::ROOT);
  if (row.level() == 1 && profile.unlockedSecretSkills.Add(id) && profile.Manager) profile.Manager->Save(false);
}

}  // namespace Systems
