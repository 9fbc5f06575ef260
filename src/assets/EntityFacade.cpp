#include "assets/EntityFacade.h"

namespace DataAccess {
namespace {

Engine::Table& packsOf(const Database::Level& level) {
  if (Engine::Table* table = level.GetWaves()) return *table;
  throw Engine::ArgumentError(
      fmt::format("Level {} has an unknown enemy table value {}", level.name(), level.enemyTable().value_or("None")));
}

bool isEarned(const EntityFacade::EarnedAchievements& earned, const Database::Achievement& achievement) {
  return earned.Get(achievement.GetId());
}

}  // namespace

namespace EntityFacade {

Entity GetProjectile(World& world, std::string_view name) {
  return ProjectileFactory::Create(Database::Projectile::Require(name), world);
}
Entity GetEffect(World& world, RowId id) { return EffectFactory::Create(Database::Effect::Require(id), world); }
Entity GetEffect(World& world, std::string_view name) {
  return EffectFactory::Create(Database::Effect::Require(name), world);
}
Entity GetSkill(World& world, std::string_view name, int level, Entity eOwner, int sortingOrder) {
  Database::Skill* row = Database::Skill::GetEntityByKeyNameAndLevel(name, level);
  if (!row) throw Engine::KeyNotFoundError(fmt::format("There is no skill {} of level {}", name, level));
  return GetSkill(world, *row, eOwner, sortingOrder);
}
Entity GetSkill(World& world, Database::Skill& row, Entity eOwner, int sortingOrder) {
  return SkillFactory::Create(row, world, eOwner, sortingOrder);
}
Entity TryGetSkillFromUpgrade(World& world, RowId upgradeId, Entity eOwner) {
  Database::Upgrade& upgrade = Database::Upgrade::Require(upgradeId);
  if (upgrade.platform().Get() == Database::EXCLUDED_PLATFORM) return {};
  return GetSkill(world, Database::Skill::FromUpgrade(upgrade), eOwner, 0);
}
Entity GetDrop(World& world, RowId id) { return DropFactory::Create(Database::Drop::Require(id), world); }

Entity GetUnit(World& world, Database::Unit& row, TargetType sides, glm::vec2 position,
               const Engine::SceneObject& fallback) {
  return UnitFactory::Create(row, world, TargetType{sides.value | GetUnitTargetType(row)}, position, fallback);
}
Entity GetUnit(World& world, UnitClass unitClass, TargetType sides, glm::vec2 position,
               const Engine::SceneObject& fallback) {
  return GetUnit(world, Core::ToString(unitClass), sides, position, fallback);
}
Entity GetUnit(World& world, RowId id, TargetType sides, glm::vec2 position, const Engine::SceneObject& fallback) {
  return GetUnit(world, Database::Unit::Require(id), sides, position, fallback);
}
Entity GetUnit(World& world, std::string_view name, TargetType sides, glm::vec2 position,
               const Engine::SceneObject& fallback) {
  return GetUnit(world, Database::Unit::Require(name), sides, position, fallback);
}

uint32_t GetUnitTargetType(const Database::Unit& row) { return row.flying() ? TargetType::FLYING : TargetType::GROUND; }
uint32_t GetUnitTargetType(RowId id) { return GetUnitTargetType(Database::Unit::Require(id)); }
float GetUnitRadius(const Database::Unit& row) { return row.radiusWeak(); }
float GetUnitRadius(RowId id) { return GetUnitRadius(Database::Unit::Require(id)); }
UnitType GetUnitType(const Database::Unit& row) { return row.type(); }
UnitType GetUnitType(RowId id) { return GetUnitType(Database::Unit::Require(id)); }

void CreateUnlocks(World& world) {
  Database::Unlock::ForEachEntity([&](Database::Unlock& row) { UnlockFactory::Create(row, world); });
  Database::SkillUnlock::ForEachEntity([&](Database::SkillUnlock& row) { SkillUnlockFactory::Create(row, world); });
}

void CreateRulesets(World& world, const Database::Level& level) {
  world.Set(Setup{level.spawnedUnitsThresholdWeak()});
  ForEachRuleset(level, [&](const Database::IEnemyPack& pack) {
    if (!pack.platformDisabled()) EnemyPackFactory::Create(pack, world);
  });
}

void ForEachRuleset(const Database::Level& level, const std::function<void(Database::IEnemyPack&)>& action) {
  const Engine::Table& packs = packsOf(level);
  for (int i = 0; i < packs.Count(); ++i) action(static_cast<Database::IEnemyPack&>(packs.At(i)));
}

Database::IEnemyPack* GetRuleSetForLevel(const Database::Level& level, RowId id) {
  return static_cast<Database::IEnemyPack*>(packsOf(level).Find(id));
}

Database::IEnemyPack* TryGetPackForUnit(const Database::Level& level, RowId unitId) {
  Database::IEnemyPack* last = nullptr;
  ForEachRuleset(level, [&](Database::IEnemyPack& pack) {
    if (const Database::Unit* unit = pack.unit_(); unit && unit->GetId() == unitId) last = &pack;
  });
  return last;
}

bool IsEndless(const Database::Level& level) { return level.type().Get() == LevelType::Survival; }

std::string GetLastUnlockedLevel(const EarnedAchievements& earned) {
  std::string last = "1";
  Database::Level::ForEachEntity([&](const Database::Level& level) {
    const Database::Achievement* condition = level.unlockCondition();
    if (!level.disabled() && (!condition || isEarned(earned, *condition))) last = level.name();
  });
  return last;
}

bool UnlockedAllLevels(const EarnedAchievements& earned) {
  return isEarned(earned, Database::Achievement::Require("all_levels"));
}

int GetOverallLevelCount() {
  return static_cast<int>(Database::Level::FindEntities([](const Database::Level& level) {
                            return !level.disabled() && !IsEndless(level);
                          }).size());
}

}  // namespace EntityFacade
}  // namespace DataAccess
