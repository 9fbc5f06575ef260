#pragma once
// The one door through which game logic turns rows of the database into entities, and asks about levels and units.

#include "assets/Factories.h"
#include "core/ListMap.h"

namespace DataAccess::EntityFacade {

using EarnedAchievements = Core::ListMap<RowId, bool>;  // as the profile has them

Entity GetProjectile(World& world, std::string_view name);
Entity GetEffect(World& world, RowId id);
Entity GetEffect(World& world, std::string_view name);
Entity GetSkill(World& world, std::string_view name, int level, Entity eOwner, int sortingOrder);
Entity GetSkill(World& world, Database::Skill& row, Entity eOwner, int sortingOrder);
// The empty entity for an upgrade that isn't meant for this device. Each call makes a row of its own for the skill.
Entity TryGetSkillFromUpgrade(World& world, RowId upgradeId, Entity eOwner);
Entity GetDrop(World& world, RowId id);

// `sides` are the team's bits; how the unit moves is added.
Entity GetUnit(World& world, Database::Unit& row, TargetType sides, glm::vec2 position,
               const Engine::SceneObject& fallback);
Entity GetUnit(World& world, UnitClass unitClass, TargetType sides, glm::vec2 position,
               const Engine::SceneObject& fallback);
Entity GetUnit(World& world, RowId id, TargetType sides, glm::vec2 position, const Engine::SceneObject& fallback);
Entity GetUnit(World& world, std::string_view name, TargetType sides, glm::vec2 position,
               const Engine::SceneObject& fallback);

uint32_t GetUnitTargetType(const Database::Unit& row);  // flying or on the ground
uint32_t GetUnitTargetType(RowId id);
float GetUnitRadius(const Database::Unit& row);
float GetUnitRadius(RowId id);
UnitType GetUnitType(const Database::Unit& row);
UnitType GetUnitType(RowId id);

void CreateUnlocks(World& world);
// Sets the limit of living enemies, and makes the rule sets of the level's waves.
void CreateRulesets(World& world, const Database::Level& level);

// The waves of a level in the order of their table. A level without one raises an ArgumentError.
void ForEachRuleset(const Database::Level& level, const std::function<void(Database::IEnemyPack&)>& action);
Database::IEnemyPack* GetRuleSetForLevel(const Database::Level& level, RowId id);
// The last wave of that unit, disabled ones included; null when there is none.
Database::IEnemyPack* TryGetPackForUnit(const Database::Level& level, RowId unitId);

bool IsEndless(const Database::Level& level);
std::string GetLastUnlockedLevel(const EarnedAchievements& earned);
bool UnlockedAllLevels(const EarnedAchievements& earned);
int GetOverallLevelCount();  // without the endless one

}  // namespace DataAccess::EntityFacade
