#pragma once
// The one door through which game logic turns rows of the database into entities.

#include "assets/Factories.h"

namespace DataAccess::EntityFacade {

Entity GetProjectile(World& world, std::string_view name);
Entity GetEffect(World& world, RowId id);
Entity GetEffect(World& world, std::string_view name);
Entity GetSkill(World& world, std::string_view name, int level, Entity eOwner, int sortingOrder);
Entity GetSkill(World& world, Database::Skill& row, Entity eOwner, int sortingOrder);
// The empty entity for an upgrade that isn't meant for this device. The first call makes a row for the skill.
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

void CreateUnlocks(World& world);
// Sets the limit of living enemies, and makes the rule sets of the level's waves.
void CreateRulesets(World& world, const Database::Level& level);

}  // namespace DataAccess::EntityFacade
