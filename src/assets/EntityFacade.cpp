#include "assets/EntityFacade.h"

#include "database/Levels.h"

namespace DataAccess::EntityFacade {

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

void CreateUnlocks(World& world) {
  Database::Unlock::ForEachEntity([&](Database::Unlock& row) { UnlockFactory::Create(row, world); });
  Database::SkillUnlock::ForEachEntity([&](Database::SkillUnlock& row) { SkillUnlockFactory::Create(row, world); });
}

void CreateRulesets(World& world, const Database::Level& level) {
  world.Set(Setup{level.spawnedUnitsThresholdWeak()});
  Database::ForEachRuleset(level, [&](const Database::IEnemyPack& pack) {
    if (!pack.platformDisabled()) EnemyPackFactory::Create(pack, world);
  });
}

}  // namespace DataAccess::EntityFacade
