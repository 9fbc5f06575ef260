#include "passives/ShotSystems.h"

#include "combat/projectiles/Duplicates.h"
#include "core/RND.h"
#include "core/VectorUtils.h"
#include "data/EntityExtensions.h"
#include "data/ModifierManager.h"

namespace Systems {

using glm::vec2;

namespace {

constexpr float FULL_TURN = 360;

// To either side, by up to half the angle.
float anywhereWithin(float angle, RND& rnd) {
  const float turn = rnd.Next(std::abs(angle) / 2);
  return rnd.Value() < 0.5f ? -turn : turn;
}

// Degrees. A sweeping one moves on.
float shiftOf(Deflektor& deflector, RND& rnd) {
  if (deflector.randomize) return anywhereWithin(deflector.angle, rnd);
  if (deflector.step == 0) return deflector.angle;
  float angle = deflector.angle - deflector.step;
  if (angle > FULL_TURN) angle -= FULL_TURN;
  if (angle < -FULL_TURN) angle += FULL_TURN;
  deflector.angle.Set(angle);
  return angle;
}

}  // namespace

template <class TOutput>
void DirectionShiftSystem<TOutput>::Change(Entity output, Entity passive) {
  auto& deflector = passive.Get<Deflektor>();
  if (deflector.angle == 0 && deflector.step == 0) return;
  const float shift = glm::radians(shiftOf(deflector, this->_world.template Get<RND>()));
  output.Set(Deflekted{GetOrDefault<Deflekted>(output).angle + shift});
}
template struct DirectionShiftSystem<Projectile>;
template struct DirectionShiftSystem<Instant>;

void AdditionalProjectilesSystem::Change(Entity shot, Entity passive) {
  auto passives = PassivesOn(shot);
  if (passive != *passives.begin()) return;  // the first one counts for all, so that no shot flies upon another
  int count = 0;
  for (const Entity each : passives) count += static_cast<int>(std::nearbyint(each.Get<Bonus>().value));
  if (count < 1) return;
  const auto* before = shot.TryGet<Duplicated>();
  const Generation next = before ? CalculateNextGeneration(*before, count) : Generation{1, count + 1};
  const auto& fan = passive.Get<DuplicateProjectilesBonus>();
  const float spacing = fan.maxAngle / static_cast<float>(count + 1);
  const auto* turn = shot.TryGet<Deflekted>();
  float direction = turn ? turn->angle.Get() : 0;
  if (fan.equidistant && fan.maxAngle < FULL_TURN) {  // its middle is where the shot was aimed, which is its first now
    direction -= glm::radians(spacing * static_cast<float>(count) / 2);
    shot.Set(Deflekted{direction});
  }
  for (int i = 1; i <= count; ++i) {
    const float offset =
        fan.equidistant ? static_cast<float>(i) * spacing : anywhereWithin(fan.maxAngle, _world.Get<RND>());
    Record(shot)
        .CopyTo(_cloner)
        .Set(Deflekted{direction + glm::radians(offset)})
        .Set(Duplicated{next.startIndex + i, next.size});
  }
  if (before) return;
  const Duplicated first{next.startIndex, next.size};
  shot.Set(first);
  if (shot.Has<Payload>()) shot.Get<Payload>().owner.Set(first);
}

void MaxCollisionBonusSystem::Change(Entity shot, Entity passive) {
  if (shot.Get<ProjectileCollision>().maxCollisions < 1) return;  // it hits without limit
  modify<&ProjectileCollision::maxCollisions>(
      shot, ModifierType::Additive, static_cast<int32_t>(std::nearbyint(passive.Get<Bonus>().value)), passive);
}

ProjectileRicochetSystem::ProjectileRicochetSystem(World& world)
    : AEntitySetSystem(world),
      _passives(world.GetEntities()
                    .With<Skill, Ricochet>()
                    .Without<Disabled, Stashed, DoesNotStack, Disposing>()
                    .AsMultiMap<ChildSkill>()) {}

void ProjectileRicochetSystem::Update(float, Entity shot) {
  float angle = 0;
  for (const Entity passive : (*_passives)[{shot.Get<CreatedBy>().value}]) {
    const float more = passive.Get<Ricochet>().angle;
    if (angle < FULL_TURN && (angle == 0 || more < FULL_TURN)) angle += more;
  }
  if (angle == 0) return;
  vec2& direction = shot.Get<Direction>().value;
  direction = turned(directionOf(direction), glm::radians(angle * (_world.Get<RND>().Value() - 0.5f)));
  Num2& velocity = shot.Get<Velocity>().value;
  velocity.Set(direction * glm::length(velocity.Get()));
  shot.Remove<Rotated>();
}

}  // namespace Systems
