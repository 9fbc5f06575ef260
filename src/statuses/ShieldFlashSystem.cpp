#include "statuses/ShieldFlashSystem.h"

#include "core/RND.h"
#include "data/Movement.h"
#include "database/Tables.h"
#include "statuses/ShownHandlers.h"

namespace Systems {

using glm::vec2;

// From where the hit came towards the unit; zero when nobody can tell.
static vec2 directionOf(Entity hit, Entity unit) {
  const vec2 place = unit.Get<Position>().value;
  if (hit.IsEnabled<Position>() && hit.Get<Position>().value != place) return place - hit.Get<Position>().value;
  if (hit.IsEnabled<Direction>() && hit.Get<Direction>().value != vec2(0)) return hit.Get<Direction>().value;
  const Entity source = GetOrDefault<Source>(hit).value;
  return source.IsEnabled<Position>() ? place - source.Get<Position>().value : vec2(0);
}

static const char* sideOf(vec2 direction) {
  static constexpr std::array sides{"left", "right", "top", "bottom"};
  if (direction == vec2(0)) return RND::Instance().Element(sides);
  if (std::abs(direction.x) >= std::abs(direction.y)) return direction.x > 0 ? "right" : "left";
  return direction.y > 0 ? "bottom" : "top";
}

ShieldFlashSystem::ShieldFlashSystem(World& world)
    : AEntitySetSystem(world),
      _shields(world.GetEntities()
                   .With<Fight::Statuses::Shield>()
                   .Without<Constructing, Disabled, Disposing>()
                   .SharedMultiMap<Owner>()),
      _effect(Database::Effect::Require("ShieldBlink").GetId()) {}

void ShieldFlashSystem::Update(float, Entity hit) {
  const Entity unit = hit.Get<Target>().value;
  const auto shields = _shields[{unit}];
  if (shields.empty() || hit.Get<Damage>().type == DamageType::Heal || !unit.Has<Position>()) return;
  const Entity flash = showEffect(shields[0], {_effect});
  flash.Set(EffectCreatorSpec{.subAddress = sideOf(directionOf(hit, unit)), .randomize = true});
}

}  // namespace Systems
