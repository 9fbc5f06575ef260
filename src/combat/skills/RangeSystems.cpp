#include "combat/skills/RangeSystems.h"

namespace Systems {

OutOfRangeUnitSystem::OutOfRangeUnitSystem(World& world)
    : AEntitySetSystem(world),
      _rangedSkills(world.GetEntities()
                        .With<ActiveSkill>()
                        .WithEither<Ranged, Charge, Instant>()
                        .Without<Cooling, InProgressSkill, WaitingInteraction, Disposing>()
                        .SharedMultiMap<Owner>()),
      _areaSkills(world.GetEntities()
                      .With<ActiveSkill>()
                      .With<SkillType>([](SkillType type) { return has(type, SkillType::Aoe); })
                      .Without<Ranged, Cooling, InProgressSkill, WaitingInteraction, Disposing>()
                      .AsMultiMap<Owner>()) {}

void OutOfRangeUnitSystem::Update(float, Entity unit) {
  if (_rangedSkills.ContainsKey({unit}) || _areaSkills->ContainsKey({unit})) unit.Disable<OutOfRange>();
}

void OutOfRangeSkillSystem::Update(float, Entity skill) {
  const bool isInRange = IsInRange(skill);
  if (isInRange == !skill.IsEnabled<OutOfRange>()) return;
  isInRange ? skill.Disable<OutOfRange>() : skill.Set<OutOfRange>();
}

bool OutOfRangeSkillSystem::IsInRange(Entity skill) const {
  const Entity owner = skill.Get<Owner>().value;
  const auto* here = owner.TryGet<Position>();
  if (!here || owner.Has<PlayerComponent>()) return false;
  if (owner.IsEnabled<Disposing>() || owner.IsEnabled<Dying>() || owner.IsEnabled<OutOfRange>()) return false;
  const auto* chosen = owner.TryGet<Target>();
  const Entity target = owner.Has<RVOAgent>() ? _targets.ClosestEnemyOf(owner) : chosen ? chosen->value : Entity();
  const auto* there = target.TryGet<Position>();
  if (!there) return false;
  const glm::vec2 way = there->value - here->value;
  const float range = skill.Get<RangeLimit>().value;
  return glm::dot(way, way) <= range * range;
}

}  // namespace Systems
