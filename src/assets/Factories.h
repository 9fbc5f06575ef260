#pragma once
// Make entities out of rows of the database. Game code mostly reaches them through EntityFacade. A row that lacks a
// parameter raises an error, and its half-made entity is `Disposing`.

#include "data/CoreComponents.h"
#include "data/Drops.h"
#include "data/SceneLinks.h"
#include "data/Skills.h"
#include "data/Spawning.h"
#include "database/Tables.h"

namespace DataAccess {

using namespace Data;
using namespace Data::Components;
using Norvec::World;

// An entity that systems leave alone until it is filled.
template <class Fill>
Entity construct(World& world, Fill&& fill) {
  const Entity entity = world.CreateEntity();
  entity.Set<Constructing>();
  try {
    fill(entity);
  } catch (...) {
    entity.Set<Disposing>();
    throw;
  }
  entity.Remove<Constructing>();
  return entity;
}

namespace SkillFactory {

// `modify` sees the finished skill before any system does.
Entity Create(Database::Skill& row, World& world, Entity eOwner, int sortingOrder,
              const std::function<void(Entity)>& modify = {});
// Makes a skill, with the children that its row asks for, of an entity that is there already.
void Build(Database::Skill& row, Entity eSkill, Entity eOwner, int sortingOrder);
// Adds what the row's mechanic consists of.
void FillMechanic(Database::Skill& row, Entity eSkill, Entity eOwner);

}  // namespace SkillFactory

namespace UnitFactory {

// The template of the class where it has one of its own.
const Engine::SceneObject& TemplateOf(UnitClass unitClass, const Engine::SceneObject& fallback);
// `targetType` says whose side it is on and how it moves.
Entity Create(Database::Unit& row, World& world, TargetType targetType, glm::vec2 position,
              const Engine::SceneObject& fallback);
void Fill(Database::Unit& row, Entity eUnit, TargetType targetType, glm::vec2 position,
          const Engine::SceneObject& fallback);
// The melee attack of a unit whose row has damage. All other skills that fire have a row of their own.
Entity CreateMelee(const Database::Unit& row, Entity eUnit, TargetType unitTargetType);
inline bool IsMelee(Entity eSkill) { return eSkill.Has<ActiveSkill>() && !eSkill.Has<Skill>(); }
// Makes it shove others aside. The shove is held by an entity of its own, and nobody knocks such a unit back.
void AddKnocker(const Database::knockParams& knock, Entity eUnit);
void SetupSkills(const Database::Unit& row, Entity eUnit);
void SetupSounds(const Database::Unit& row, Entity eUnit);

}  // namespace UnitFactory

namespace ProjectileFactory {
Entity Create(const Database::Projectile& row, World& world);
}
namespace EffectFactory {
Entity Create(const Database::Effect& row, World& world);
Entity Create(const EffectLauncher& launcher, World& world);
Entity Create(const EffectCreator& creator, World& world);
}  // namespace EffectFactory
namespace DropFactory {
Entity Create(Database::Drop& row, World& world);
void Fill(Database::Drop& row, Entity eDrop);
}  // namespace DropFactory
namespace EnemyPackFactory {
Entity Create(const Database::IEnemyPack& pack, World& world);
}
namespace UnlockFactory {
Entity Create(Database::Unlock& row, World& world);
void Fill(Database::Unlock& row, Entity eUnlock);
}  // namespace UnlockFactory
namespace SkillUnlockFactory {
Entity Create(Database::SkillUnlock& row, World& world);
void Fill(Database::SkillUnlock& row, Entity eUnlock);
}  // namespace SkillUnlockFactory

}  // namespace DataAccess
