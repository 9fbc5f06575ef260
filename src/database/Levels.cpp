#include "database/Levels.h"

namespace Database {

static Engine::Table& packsOf(const Level& level) {
  if (Engine::Table* table = level.GetWaves()) return *table;
  throw Engine::ArgumentError(
      fmt::format("Level {} has an unknown enemy table value {}", level.name(), level.enemyTable().value_or("None")));
}

void ForEachRuleset(const Level& level, const std::function<void(IEnemyPack&)>& action) {
  const Engine::Table& packs = packsOf(level);
  for (int i = 0; i < packs.Count(); ++i) action(static_cast<IEnemyPack&>(packs.At(i)));
}

IEnemyPack* GetRuleSetForLevel(const Level& level, RowId id) {
  return static_cast<IEnemyPack*>(packsOf(level).Find(id));
}

IEnemyPack* TryGetPackForUnit(const Level& level, RowId unitId) {
  IEnemyPack* last = nullptr;
  ForEachRuleset(level, [&](IEnemyPack& pack) {
    if (const Unit* unit = pack.unit_(); unit && unit->GetId() == unitId) last = &pack;
  });
  return last;
}

bool IsEndless(const Level& level) { return level.type().Get() == LevelType::Survival; }

bool IsLast(std::string_view levelName) { return levelName == "20"; }

const Unit* GetBoss(const Level& level) {
  const Unit* boss = nullptr;
  ForEachRuleset(level, [&](const IEnemyPack& pack) {
    if (pack.winCondition() && !pack.platformDisabled()) boss = pack.unit_();
  });
  return boss;
}

std::optional<std::string> GetBossName(const Level& level) {
  const Text name = level.bossName();
  return name && name->find_first_not_of(" \t\n") != name->npos ? name : std::nullopt;
}

std::string GetLastUnlockedLevel(const EarnedAchievements& earned) {
  std::string last = "1";
  Level::ForEachEntity([&](const Level& level) {
    const Achievement* condition = level.unlockCondition();
    if (!level.disabled() && (!condition || earned.Get(condition->GetId()))) last = level.name();
  });
  return last;
}

int GetOverallLevelCount() {
  const auto levels = Level::FindEntities([](const Level& level) { return !level.disabled() && !IsEndless(level); });
  return static_cast<int>(levels.size());
}

}  // namespace Database
