#include "movement/PositionSystems.h"

#include "data/Messages.h"
#include "ecs/ComponentText.h"
#include "engine/Log.h"
#include "engine/draw/FollowCamera.h"
#include "engine/loop/Clock.h"
#include "movement/crowd/Simulator.h"
#include "worlds/WorldManager.h"

namespace Systems {

using glm::vec2;
using Managers::WorldManager;

namespace {

constexpr float PLAYER_Y_SCALE = 0.5f;  // of the body on the ground, which is seen at an angle

IObstacleManager& obstacles() { return WorldManager::Get<IObstacleManager>(Worlds::ROOT); }

EntityMultiMap<Attached>& attachedIn(World& world) {
  return world.GetEntities().With<Position>().Without<Disposing>().SharedMultiMap<Attached>();
}

void carryAlong(const EntityMultiMap<Attached>& attached, Entity mover, vec2 step) {
  if (attached.IsEmpty()) return;  // as nearly always
  for (const Entity entity : attached[Attached{{mover}}]) entity.Get<Position>().value += step;
}

// Views are not worth a crash: the first one that can't be placed is described in the log, others are passed over.
void place(Entity entity, glm::vec3 position, bool& hasFailed) {
  const ScenoComponent& view = entity.Get<ScenoComponent>();
  try {
    view.animator->SetPosition(position);
  } catch (const std::exception& error) {
    if (std::exchange(hasFailed, true)) return;
    Engine::Log::error("The view \"{}\" of {} could not be placed: {}\n{}", view.object ? view.object->name : "(gone)",
                       entity.ToText(), error.what(), Norvec::describeComponents(entity));
  }
}

}  // namespace

bool pushOut(const IObstacleManager& obstacles, CollisionalAgent& agent, vec2& step) {
  int pushes = 0;
  for (vec2 correction; pushes < 2 && !obstacles.CheckAgent(agent, correction); ++pushes) {
    obstacles.MoveAgent(agent, correction);
    step += correction;
  }
  return pushes > 0;
}

ApplyVelocitySystem::ApplyVelocitySystem(World& world) : AEntitySetSystem(world), _attached(attachedIn(world)) {}

void ApplyVelocitySystem::Update(float dt, Entity entity) {
  const vec2 step = entity.Get<Velocity>().value.Get() * dt;
  if (step == vec2(0)) return;
  vec2& position = entity.Get<Position>().value;
  if (!entity.Has<SimID>() || entity.Has<RvoDisabled>()) {
    position += step;
  } else {
    bool hit = false;
    position = RVO::Simulator::Instance().checkDesiredPositionAgainstObstacles(entity.Get<SimID>().value, position,
                                                                               position + step, hit);
    if (hit && entity.Has<Controlled>()) entity.Set<WallHit>();
  }
  carryAlong(_attached, entity, step);
}

ApplyUncontrolledCollisionalAgentVelocitySystem::ApplyUncontrolledCollisionalAgentVelocitySystem(World& world)
    : AEntitySetSystem(world), _obstacles(obstacles()), _attached(attachedIn(world)) {}

void ApplyUncontrolledCollisionalAgentVelocitySystem::Update(float dt, Entity entity) {
  vec2 step = entity.Get<Velocity>().value.Get() * dt;
  if (step == vec2(0)) return;
  CollisionalAgent& agent = entity.Get<CollisionalAgent>();
  _obstacles.MoveAgent(agent, step);
  pushOut(_obstacles, agent, step);
  carryAlong(_attached, entity, step);
}

ApplyControlledCollisionalAgentVelocitySystem::ApplyControlledCollisionalAgentVelocitySystem(World& world)
    : AEntitySetSystem(world), _obstacles(obstacles()) {}

void ApplyControlledCollisionalAgentVelocitySystem::Update(float dt, Entity entity) {
  vec2 step = entity.Get<Velocity>().value.Get() * dt;
  if (step == vec2(0)) return;
  CollisionalAgent& agent = entity.Get<CollisionalAgent>();
  const vec2 position = entity.Get<Position>().value;
  // A fast one could leap over a thin wall.
  const float leap = agent.radius / 2;
  if (vec2 hit;
      glm::dot(step, step) > leap * leap && !_obstacles.CheckLine(position, position + step, agent.targetType, hit))
    step = hit - position;
  _obstacles.MoveAgent(agent, step);
  if (pushOut(_obstacles, agent, step)) entity.Set<WallHit>();
}

ApplyCollisionalAgentPositionSystem::ApplyCollisionalAgentPositionSystem(World& world)
    : AEntitySetSystem(world),
      _obstacles(obstacles()),
      _players(world.GetEntities().With<Position, PlayerComponent>().Without<Disposing>().SharedSet()) {}

void ApplyCollisionalAgentPositionSystem::Init() {
  const auto addBody = [this](Entity player) { _obstacles.AddAgent(player, PLAYER_Y_SCALE); };
  const auto addBodies = [this, addBody](const auto&...) { std::ranges::for_each(_players.GetEntities(), addBody); };
  if (!_world.Has<Restoring>()) addBodies();  // in a restored run the map comes later, and the bodies with it
  _playerAdded = _players.EntityAdded.Subscribe(addBody);
  _bodyRemoved = Set->EntityRemoved.Subscribe([](Entity entity) { entity.Remove<CollisionalAgent>(); });
  _mapLoaded = _world.Subscribe<Messages::LoadedMessage>(addBodies);
  _mapDestroyed = _world.Subscribe<Messages::DestroyingMessage>([this](const auto&) { RemoveBodies(); });
}

ApplyCollisionalAgentPositionSystem::~ApplyCollisionalAgentPositionSystem() { RemoveBodies(); }

void ApplyCollisionalAgentPositionSystem::RemoveBodies() {
  for (const Entity entity : copyOf(Set->GetEntities())) entity.Remove<CollisionalAgent>();
}

void ApplyCollisionalAgentPositionSystem::Update(float, Entity entity) {
  entity.Get<Position>().value = _obstacles.GetAgentPosition(entity.Get<CollisionalAgent>());
}

void SavePositionSystem::Update(float, Entity entity) {
  Position& position = entity.Get<Position>();
  position.oldPosition = toWorld(position.value, position.height);
}

// The others who prepare for a save ask what the camera sees, so they have their turn after this.
void ApplyPositionLerpSystem::Init() {
  if (World* input = WorldManager::GetWorld(Worlds::INPUT))
    _saving = input->Subscribe<Messages::BeforeSaveMessage>([this](const auto&) { ArriveAll(); });
  _restored = _world.Subscribe<Messages::RestoredSessionMessage>([this](const auto&) { ArriveAll(); });
}

void ApplyPositionLerpSystem::ArriveAll() {
  for (const Entity entity : Set->GetEntities()) {
    Position& position = entity.Get<Position>();
    position.oldPosition = toWorld(position.value, position.height);
  }
  Run(0);
}

void ApplyPositionLerpSystem::Update(float, Entity entity) {
  static bool hasFailed = false;
  const auto sinceStep = static_cast<float>(Engine::Clock::time() - Engine::Clock::fixedTime());
  const Position& position = entity.Get<Position>();
  const glm::vec3 from = position.oldPosition, way = toWorld(position.value, position.height) - from;
  // What stands does so on a whole pixel, as the ground does, or it would tremble there while the camera moves.
  const glm::vec3 shown = way == glm::vec3(0) ? toWorld(glm::round(position.value), position.height)
                                              : from + way * (sinceStep / Engine::Clock::fixedStep);
  place(entity, shown, hasFailed);
}

void ApplyPositionLerpSystem::PostUpdate(float) {
  if (auto* camera = Engine::CameraBrain::GetActive()) camera->Follow();
}

void ApplyPositionStraightSystem::Update(float, Entity entity) {
  static bool hasFailed = false;
  const Position& position = entity.Get<Position>();
  place(entity, toWorld(position.value, position.height), hasFailed);
}

}  // namespace Systems
