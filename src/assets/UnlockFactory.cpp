#include "assets/Factories.h"
#include "assets/Passives.h"
#include "data/Markers.h"
#include "database/Mechanics.h"

namespace DataAccess {

Entity UnlockFactory::Create(Database::Unlock& row, World& world) {
  return construct(world, [&](Entity eUnlock) { Fill(row, eUnlock); });
}

void UnlockFactory::Fill(Database::Unlock& row, Entity eUnlock) {
  eUnlock.Set(UnlockCondition{row.GetId()});
  if (row.mechanic().Get() != UnlockMechanic::TagSkillsCount) return;
  const Database::Parameters read(row, Database::parametersOf(UnlockMechanic::TagSkillsCount));
  eUnlock.Set(read.Member<SkillType>("tag"));
  eUnlock.Set(TagCondition{read.Whole("minLevel"), read.Whole("count")});
}

Entity SkillUnlockFactory::Create(Database::SkillUnlock& row, World& world) {
  return construct(world, [&](Entity eUnlock) { Fill(row, eUnlock); });
}

void SkillUnlockFactory::Fill(Database::SkillUnlock& row, Entity eUnlock) {
  UnlockContainer conditions{SharedSet<RowId>::Claim()};
  if (const auto unlocks = row.unlocks())
    for (const Database::Unlock* unlock : *unlocks) conditions.unlockIds.Add(unlock->GetId());
  eUnlock.Set(conditions);
  const Database::Skill* skill = row.PlatformSkill();
  if (!skill) throw Engine::InvalidOperationError(fmt::format("No skill of {} fits this device", row.name()));
  eUnlock.Set(Markable<RowId, Skill>{skill->GetId()});
}

}  // namespace DataAccess
