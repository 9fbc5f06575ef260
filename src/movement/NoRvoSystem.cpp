#include "movement/NoRvoSystem.h"

#include "data/MovementContracts.h"
#include "movement/crowd/Simulator.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Managers::WorldManager;

NoRvoSystem::NoRvoSystem(World& world)
    : AWindowSystem(world),
      _playerSet(world.GetEntities().With<PlayerComponent, Position>().Without<Disposing>().SharedSet()) {}

void NoRvoSystem::Init() {
  AWindowSystem::Init();
  MarkMembers<RvoDisabled>();
}

void NoRvoSystem::PreUpdate(float) {
  if (_playerSet.Count() > 0) _centre = _playerSet.GetEntities()[0].Get<Position>().value;
}

void NoRvoSystem::Update(float, Entity unit) {
  const bool isInside = IsInside(unit.Get<Position>().value);
  if (isInside != unit.Has<RvoDisabled>()) return;
  if (!isInside) {
    unit.Set<RvoDisabled>();
    unit.Disable<KnockbackReceiver>();
    return;
  }
  unit.Remove<RvoDisabled>();
  unit.Enable<KnockbackReceiver>();
  Unblock(unit);
}

void NoRvoSystem::Unblock(Entity unit) const {
  World* root = WorldManager::GetWorld(Worlds::ROOT);
  auto* obstacles = root ? root->TryGet<IObstacleManager>() : nullptr;
  const auto* type = unit.TryGet<TargetType>();
  if (!obstacles || !type) return;
  Position position = unit.Get<Position>();
  if (obstacles->CheckPosition(position.value, type->ObstacleValue())) return;
  position.value = obstacles->CorrectPosition({0, 0}, position.value, type->ObstacleValue(), false);
  unit.Set(position);
  if (const auto* agent = unit.TryGet<SimID>())
    RVO::Simulator::Instance().getAgent(agent->value).position = position.value;
}

}  // namespace Systems
