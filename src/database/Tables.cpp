#include "database/Tables.h"

namespace Database {
const std::vector<SkillType>& Skill::TagArray() {
  if (!_tagArray) _tagArray = Core::ToArray(tags().Get());
  return *_tagArray;
}

Skill* Skill::Next() {
  if (!_next) _next = GetEntityByKeyNameAndLevel(name(), level() + 1);
  return _next;
}

Core::TextVariables& Skill::GetCombinedLocalizationParameters() {
  const bool isNew = !HasLocalizationParameters();
  Core::TextVariables& variables = GetLocalizationParameters();
  if (!isNew) return variables;
  std::vector<Skill*> others;  // of several with the same key, the last counts
  if (const Text fired = GetParameter("rowID"))
    if (Skill* skill = GetEntity(RowId::FromText(*fired))) others.push_back(skill);
  for (const auto& skills : {subSkills(), combineWith()})
    if (skills) others.insert(others.end(), skills->begin(), skills->end());
  for (Skill* skill : others) {
    for (const auto& [key, value] : skill->GetCustomLocalizationParameters()) {
      variables[skill->name() + "_" + key] = value;
      variables["child_" + key] = value;
    }
  }
  return variables;
}

UnitClass Unit::Kind() const {
  constexpr uint32_t OWN = 1u << 31;  // no class has such a number
  if (unitClass() != UnitClass::Universal) return unitClass();
  return static_cast<UnitClass>(static_cast<uint32_t>(GetId().first) | OWN);
}

Drop* DropPool::GetDrop(Core::RND& rnd) {
  const auto all = drops();
  if (!all) return nullptr;
  if (!_weightedDrops) _weightedDrops.emplace().Init(*all, [](const Drop* drop) { return drop->weight().Get(); });
  return _weightedDrops->GetElement(rnd);
}

Engine::Table* Level::GetWaves() const {
  Engine::Table* table = enemyTable() ? repository().FindTable(*enemyTable()) : nullptr;
  return table && table->FindField("winCondition") ? table : nullptr;  // other tables hold no waves
}

Upgrade* Upgrade::Next() {
  if (!_next) _next = GetEntityByKeyNameAndLevel(name(), level() + 1);
  return _next;
}
Upgrade* Upgrade::Previous() {
  if (!_previous) _previous = GetEntityByKeyNameAndLevel(name(), level() - 1);
  return _previous;
}
Upgrade* Upgrade::First() {
  if (!_first) _first = GetEntityByKeyNameAndLevel(name(), 1);
  return _first;
}
Upgrade* Upgrade::Max() {
  if (_max) return _max;
  _max = this;
  while (Upgrade* next = _max->Next()) _max = next;
  return _max;
}

namespace {

std::vector<Skill*> gatherSkills(const Reward::Predicate& takes) {
  std::vector<Skill*> all;
  const auto add = [&](Skill* skill) {
    if (skill->platform().Get() != EXCLUDED_PLATFORM && std::ranges::find(all, skill) == all.end())
      all.push_back(skill);
  };
  Reward::ForEachEntity(
      [&](Reward& reward) {
        if (Skill* skill = reward.skill()) return add(skill);
        const SkillPool* pool = reward.pool();
        if (const auto skills = pool ? pool->skills() : std::nullopt) std::ranges::for_each(*skills, add);
      },
      takes);
  return all;
}

}  // namespace

std::vector<Skill*> Reward::GetAllSkills() { return gatherSkills({}); }
std::vector<Skill*> Reward::GetDefaultSkills() {
  return gatherSkills([](const Reward& reward) { return reward.threshold() < 1; });
}
std::vector<Skill*> Reward::GetNonDefaultSkills() {
  return gatherSkills([](const Reward& reward) { return reward.threshold() != 0; });
}

Skill* SkillUnlock::PlatformSkill() {
  if (_platformSkill) return _platformSkill;
  if (const auto candidates = skill())
    for (Skill* candidate : *candidates)
      if (candidate->platform().Get() != EXCLUDED_PLATFORM) return _platformSkill = candidate;
  return nullptr;
}

}  // namespace Database
