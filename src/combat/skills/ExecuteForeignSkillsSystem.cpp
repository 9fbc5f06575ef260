#include "combat/skills/ExecuteForeignSkillsSystem.h"

#include "assets/ContainerManager.h"
#include "combat/skills/Payloads.h"
#include "data/Cloners.h"
#include "data/Interactions.h"
#include "data/Projectiles.h"

namespace Systems {

using DataAccess::AssetContainers::ContainerManager;

namespace {

constexpr float RAY_LIFETIME = 0.6f;  // seconds, for rays without an animation of their start

// Whether the passive skill works with that one.
bool takes(Entity passive, Entity skill) {
  const auto* tags = passive.TryGet<TriggeredBy<SkillType>>();
  if (tags && (tags->value & skill.Get<SkillType>()) == SkillType::None) return false;
  const bool isAimed = skill.Has<Linear>() || !skill.IsEnabled<Untargeted>();
  return !(isAimed && passive.Get<ChainDeath>().onlyUntargetedAttacks);
}

}  // namespace

ExecuteForeignSkillsSystem::ExecuteForeignSkillsSystem(World& world)
    : AEntitySetSystem(world),
      _attacks(world),
      _passives(world.GetEntities()
                    .With<ChainDeath, TargetType, Owner>()
                    .Without<Stashed, DoesNotStack, Constructing, Disabled, Disposing>()
                    .AsSet()),
      _skills(world.GetEntities()
                  .With<Attack, ActiveSkill, Ranged, SkillType>()
                  .Without<ChildSkill, WorksOnParent, Boomerang>()
                  .Without<Stashed, DoesNotStack, Constructing, Disabled, Disposing>()
                  .AsMultiMap<Owner>()),
      _childSkills(world.GetEntities()
                       .With<WorksOnParent>()
                       .Without<Stashed, DoesNotStack, Constructing, Disabled, Disposing>()
                       .AsMultiMap<ChildSkill>()),
      _shots(world.GetEntities().With<Projectile>().Without<Disposing>().SharedMultiMap<CreatedBy>()) {}

void ExecuteForeignSkillsSystem::Update(float, Entity deadUnit) {
  deadUnit.Set<Processed>();  // passive skills are done with it, also in a restored run
  std::vector<Entity> copies;
  Entity shooter;
  for (const Entity passive : copyOf(_passives->GetEntities())) {
    const Entity player = passive.Get<Owner>().value;
    if (!player.Has<PlayerComponent>() || player.IsEnabled<Dying>() || player.IsEnabled<Disposing>()) continue;
    if (!deadUnit.Get<TargetType>().MatchTeam(passive.Get<TargetType>())) continue;
    for (const Entity skill : copyOf((*_skills)[{player}])) {
      if (!takes(passive, skill)) continue;
      if (!shooter) shooter = MakeShooter(deadUnit);
      if (skill.IsEnabled<Linear>()) shooter.Remove<LineOfSight>();  // in any direction
      copies.push_back(Copy(skill, shooter, passive));
    }
  }
  for (const Entity skill : copies) Fire(skill);
}

Entity ExecuteForeignSkillsSystem::MakeShooter(Entity deadUnit) const {
  const Entity shooter = _world.CreateEntity();
  copyComponents<Position, LineOfSight>(deadUnit, shooter);
  shooter.Set(Interactor{false});
  shooter.Set(Lifetime{0});
  shooter.Set<Expiring>();
  return shooter;
}

// The copy comes with copies of the children that work on the skill. All of them go with the next step.
Entity ExecuteForeignSkillsSystem::Copy(Entity skill, Entity shooter, Entity passive) const {
  IgnoreComponentCloner<Owner, InProgressSkill, Cooldown, Cooling> cloner;
  const auto copy = [&](Entity original) {
    const Entity made = _world.CreateEntity();
    cloner.Clone(original, made);
    made.Set(Owner{shooter});
    modify<&Attack::damage>(made, ModifierType::Multiplicative, passive.Get<ChainDeath>().damageMultiplier, made);
    return made;
  };
  const Entity made = copy(skill);
  made.Set<Cooling>();  // for good: it is fired here alone
  made.Set(Lifetime{0});
  made.Set<Expiring>();
  if (made.Has<SkillAnimationInfo>()) made.Set(SkillAnimationInfo{UnitAnimation::None});
  for (const Entity child : copyOf((*_childSkills)[{skill}])) copy(child).Set(ChildSkill{made});
  return made;
}

// Rays would last as long as their owner holds them. These show once how they begin.
void ExecuteForeignSkillsSystem::Fire(Entity skill) const {
  _attacks.TryFire(skill);
  for (const Entity shot : copyOf(_shots[{skill}])) {
    const std::string& address = shot.Get<ProjectileLauncher>().address;
    if (!ContainerManager::ProjectileSettings(address)._isRay) continue;
    const auto variations = ContainerManager::ProjectileTransitions().GetContainer(address).GetVariations("start");
    float lifetime = variations.empty() ? RAY_LIFETIME : 0;
    for (const SimpleAnimation& clip : variations) lifetime = std::max(lifetime, clip.length * 1.5f);
    shot.Set(Lifetime{lifetime});
    shot.Set<Expiring>();
  }
}

}  // namespace Systems
