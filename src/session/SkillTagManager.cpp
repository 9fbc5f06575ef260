#include "session/SkillTagManager.h"

#include "session/shop/Inventory.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Global::SkillType;
using Managers::WorldManager;

static SkillTagManager::Tags tagsOf(const SkillTagManager::Skill& skill) {
  Database::Skill* row = Database::Skill::GetEntity(skill.id);
  return row ? row->TagArray() : SkillTagManager::Tags();
}

SkillTagManager::SkillTagManager()
    : _game(WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](World* game) {
        if (game) Watch(*game);
      })) {}

void SkillTagManager::Watch(World& game) {
  _skillCounters.clear();
  _tagCounters.clear();
  _changes.clear();
  _skillSet = playerCards(game).AsSet();
  _changes.push_back(_skillSet->EntityAdded.Subscribe([this](Entity entity) { Add(entity); }));
  _changes.push_back(_skillSet->EntityRemoved.Subscribe([this](Entity entity) { Remove(entity); }));
  for (const Entity entity : copyOf(_skillSet->GetEntities())) Add(entity);
}

int SkillTagManager::GetTagExactCount(SkillType tag, int skillLevel) const {
  const auto found = _tagCounters.find({tag, skillLevel});
  return found == _tagCounters.end() ? 0 : found->second;
}

int SkillTagManager::GetTagCount(SkillType tag, int minSkillLevel) const {
  int count = 0;
  for (int level = minSkillLevel; level <= MAX_SKILL_LEVEL; ++level) count += GetTagExactCount(tag, level);
  return count;
}

int SkillTagManager::HighestLevel(const std::string& name) const {
  int level = MAX_SKILL_LEVEL;
  while (level > 0 && !_skillCounters.contains({name, level})) --level;
  return level;
}

void SkillTagManager::MoveTags(const Tags& tags, int fromLevel, int toLevel) {
  for (const SkillType tag : tags) {
    if (fromLevel > 0) --_tagCounters[{tag, fromLevel}];
    if (toLevel > 0) ++_tagCounters[{tag, toLevel}];
  }
}

void SkillTagManager::Add(Entity entity) {
  const Skill skill = entity.Get<Skill>();
  const int before = HighestLevel(skill.name);
  ++_skillCounters[{skill.name, skill.level}];
  SkillAdded(entity, skill);
  if (skill.level <= before) return;
  if (before == 0) UniqueSkillAdded(entity, skill);
  const Tags tags = tagsOf(skill);
  MoveTags(tags, before, skill.level);
  UniqueTagsAdded(entity, skill, tags);
}

void SkillTagManager::Remove(Entity entity) {
  const Skill skill = entity.Get<Skill>();
  const int before = HighestLevel(skill.name);
  const auto copies = _skillCounters.find({skill.name, skill.level});
  if (copies == _skillCounters.end()) return;
  if (--copies->second == 0) _skillCounters.erase(copies);
  SkillRemoved(entity, skill);
  const int now = HighestLevel(skill.name);
  if (now == before) return;
  if (now == 0) UniqueSkillRemoved(entity, skill);
  const Tags tags = tagsOf(skill);
  MoveTags(tags, before, now);
  if (now == 0) UniqueTagsRemoved(entity, skill, tags);
}

}  // namespace Systems
