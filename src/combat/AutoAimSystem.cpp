#include "combat/AutoAimSystem.h"

#include "core/VectorUtils.h"
#include "data/Messages.h"
#include "data/Persistence.h"
#include "movement/crowd/Simulator.h"
#include "worlds/WorldManager.h"

namespace Systems {

using glm::vec2;
using Managers::WorldManager;
using RVO::Simulator;

static constexpr vec2 DEFAULT_LINE_OF_SIGHT(1, 0);  // when an enemy stands on the player

AutoAimSystem::AutoAimSystem(World& world)
    : AEntitySetSystem(world),
      _units(WorldManager::Get<IPositionService>(Worlds::ROOT).Filters(world)),
      _switched(
          world.Subscribe<Messages::AutoAimMessage>([this](const auto& message) { SetEnabled(message.enabled); })) {
  SetEnabled(world.Get<AutoAim>().enabled);
}

void AutoAimSystem::Update(float dt, Entity player) {
  const Entity enemy = FindEnemy(player);
  if (!enemy) return;
  const Velocity* movement = enemy.TryGet<Velocity>();
  const vec2 next = enemy.Get<Position>().value + (movement ? movement->value.Get() * dt : vec2(0));
  const vec2 aim = directionOf(next - player.Get<Position>().value);
  player.Get<LineOfSight>().value.Set(aim == vec2(0) ? DEFAULT_LINE_OF_SIGHT : aim);
}

Entity AutoAimSystem::FindEnemy(Entity player) const {
  Simulator& crowd = Simulator::Instance();
  const int own = player.Get<SimID>().value;
  if (const Entity known = _units.TryGetEntity(crowd.getClosestEnemy(own))) return known;
  const Entity found = _units.ExceptTargetType(TargetType::PLAYER).TryGetNearestEntity(player);
  if (found) crowd.getAgent(own).closestEnemy = found.Get<SimID>().value;
  return found;
}

}  // namespace Systems
