#include "movement/NoRvoSystem.h"

#include "movement/crowd/Simulator.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Managers::WorldManager;

namespace {

// Units leave the crowd outside of the system's window. They return within these parts of it: where they can stand, and
// where they may be seen, wherever the camera is on its way after the player.
constexpr float RETURN_PART = 0.8f, SEEN_PART = 0.75f;

uint32_t obstaclesOf(Entity unit) {
  const auto* type = unit.TryGet<TargetType>();
  return type ? type->ObstacleValue() : 0;
}

}  // namespace

NoRvoSystem::NoRvoSystem(World& world)
    : AWindowSystem(world),
      _playerSet(world.GetEntities().With<PlayerComponent, Position>().Without<Disposing>().SharedSet()),
      _obstacles(WorldManager::Get<IObstacleManager>(Worlds::ROOT)) {}

void NoRvoSystem::Init() {
  AWindowSystem::Init();
  MarkMembers<RvoDisabled>();
  _removed = Set->EntityRemoved.Subscribe([this](Entity unit) { OnRemoved(unit); });
}

void NoRvoSystem::PreUpdate(float) {
  if (_playerSet.Count() > 0) _centre = _playerSet.GetEntities()[0].Get<Position>().value;
}

void NoRvoSystem::Update(float dt, Entity unit) {
  const glm::vec2 position = unit.Get<Position>().value;
  const bool isAway = unit.Has<RvoDisabled>();
  if (IsInside(position, SEEN_PART)) {
    if (isAway) {
      ReturnToFreePlace(unit);
    } else if (unit.Has<SetBack>()) {
      unit.Remove<SetBack>();
    }
    return;
  }
  if (unit.Has<SetBack>()) return;
  // Saves don't hold who is away from the crowd. So when a run is saved or restored (`dt` is 0), it is decided anew by
  // the place alone, and both runs go on alike.
  const float part = isAway && dt > 0 ? RETURN_PART : 1;
  const bool isFree = (!isAway && dt > 0) || _obstacles.CheckPosition(position, obstaclesOf(unit));
  if (isAway != (IsInside(position, part) && isFree)) return;
  isAway ? Return(unit) : Leave(unit);
}

void NoRvoSystem::Leave(Entity unit) {
  unit.Set<RvoDisabled>();
  unit.Disable<KnockbackReceiver>();
}

void NoRvoSystem::Return(Entity unit) {
  unit.Remove<RvoDisabled>();
  unit.Enable<KnockbackReceiver>();
}

// A unit that is about to be seen has to stand where one can stand.
void NoRvoSystem::ReturnToFreePlace(Entity unit) {
  glm::vec2& position = unit.Get<Position>().value;  // shared by what hangs on the unit, such as its flames
  if (!_obstacles.CheckPosition(position, obstaclesOf(unit))) {
    position = _obstacles.CorrectPosition({0, 0}, position, obstaclesOf(unit), false);
    if (!IsInside(position, SEEN_PART)) unit.Set<SetBack>();
    if (const auto* agent = unit.TryGet<SimID>()) RVO::Simulator::Instance().getAgent(agent->value).position = position;
  }
  Return(unit);
}

void NoRvoSystem::OnRemoved(Entity unit) {
  if (unit.IsAlive() && unit.Has<RvoDisabled>() && !unit.Has<Disposing>() && unit.IsEnabled<RVOAgent>())
    ReturnToFreePlace(unit);
}

}  // namespace Systems
