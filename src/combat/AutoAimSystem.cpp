#include "combat/AutoAimSystem.h"

#include "core/VectorUtils.h"
#include "data/Messages.h"
#include "data/Persistence.h"
#include "movement/Opponents.h"
#include "movement/PositionService.h"
#include "worlds/WorldManager.h"

namespace Systems {

using glm::vec2;
using Managers::WorldManager;

static constexpr vec2 DEFAULT_LINE_OF_SIGHT(1, 0);  // when an enemy stands on the player

AutoAimSystem::AutoAimSystem(World& world)
    : AEntitySetSystem(world),
      _units(unitsOf(world)),
      _switched(
          world.Subscribe<Messages::AutoAimMessage>([this](const auto& message) { SetEnabled(message.enabled); })) {
  SetEnabled(world.Get<AutoAim>().enabled);
}

void AutoAimSystem::Update(float dt, Entity player) {
  const Entity enemy = findClosestEnemy(_units, player, _units.ExceptTargetType(TargetType::PLAYER));
  if (!enemy) return;
  const Velocity* movement = enemy.TryGet<Velocity>();
  const vec2 next = enemy.Get<Position>().value + (movement ? movement->value.Get() * dt : vec2(0));
  const vec2 aim = directionOf(next - player.Get<Position>().value);
  player.Get<LineOfSight>().value.Set(aim == vec2(0) ? DEFAULT_LINE_OF_SIGHT : aim);
}

}  // namespace Systems
