#include "movement/InputSystems.h"

#include <glm/gtx/quaternion.hpp>

#include "core/VectorUtils.h"
#include "data/Input.h"
#include "data/Markers.h"
#include "data/Messages.h"
#include "data/Persistence.h"
#include "engine/draw/Camera.h"
#include "movement/Opponents.h"
#include "movement/PositionService.h"
#include "worlds/WorldManager.h"

namespace Systems {

using glm::vec2;
using glm::vec3;
using Managers::WorldManager;

namespace {

constexpr vec2 DEFAULT_LINE_OF_SIGHT(1, 0);

// The shortest turn from one direction to the other.
glm::quat turnBetween(vec3 from, vec3 to) { return glm::rotation(glm::normalize(from), glm::normalize(to)); }

}  // namespace

void PlayerVelocityInputSystem::Update(float, Entity player) {
  if (player.IsEnabled<Controlled>()) return;
  const vec2 direction = WorldManager::Get<InputComponent>(Worlds::INPUT).moveDirection;
  const vec2 velocity = direction * player.Get<PlayerComponent>().speed.Get();
  player.Get<Velocity>().value.Set(velocity);
  if (velocity != vec2(0)) player.Set(Markable<vec2, Velocity>{velocity});
}

NpcLineOfSightInputSystem::NpcLineOfSightInputSystem(World& world)
    : AEntitySetSystem(world),
      _units(unitsOf(world)),
      _readySkills(world.GetEntities()
                       .With<ActiveSkill>()
                       .WithEither<Ranged, Instant>()
                       .Without<OutOfRange, Cooling, InProgressSkill, WaitingInteraction, Disposing>()
                       .AsMultiMap<Owner>()) {}

void NpcLineOfSightInputSystem::Update(float, Entity unit) {
  const auto skills = (*_readySkills)[Owner{unit}];
  const auto aims = [](Entity skill) { return !skill.Has<Instant>() || skill.Has<Linear>(); };
  if (std::none_of(skills.begin(), skills.end(), aims) || !unit.Has<SimID>()) return;
  const Entity target = closestEnemyOf(_units, unit);
  if (!target || !target.Has<Position>()) return;
  unit.Get<LineOfSight>().value.Set(directionOf(target.Get<Position>().value - unit.Get<Position>().value));
}

PlayerLineOfSightInputSystem::PlayerLineOfSightInputSystem(World& world) : AEntitySetSystem(world) {
  SetEnabled(!world.Get<AutoAim>().enabled);
  _autoAim = world.Subscribe<Messages::AutoAimMessage>([this](const auto& message) { SetEnabled(!message.enabled); });
}

void PlayerLineOfSightInputSystem::Update(float, Entity player) {
  const InputComponent& input = WorldManager::Get<InputComponent>(Worlds::INPUT);
  const Engine::Camera* camera = Engine::Camera::GetMain();
  vec2 direction = input.lookDirection;
  const auto& source = WorldManager::Get<InputSourceComponent>(Worlds::INPUT);
  if (camera && source.device == Global::Input::Device::KeyboardMouse && source.hasPointer)
    direction = directionOf(toGround(camera->ScreenToWorld({input.mousePosition, 0})) - player.Get<Position>().value);
  player.Get<LineOfSight>().value.Set(direction == vec2(0) ? DEFAULT_LINE_OF_SIGHT : direction);
}

ARotationSystem::ARotationSystem(World& world) : AEntitySetSystem(world) {
  _restored = world.Subscribe<Messages::RestoredSessionMessage>([this](const auto&) { Run(0); });
}

void RotationByVelocity::Update(float, Entity entity) {
  const vec2 velocity = entity.Get<Velocity>().value;
  if (velocity != vec2(0)) entity.Get<IRotatable>().Rotate(velocity);
}

void RotationVerticalVelocity::Update(float, Entity entity) {
  const vec2 ground = entity.Get<Velocity>().value;
  const float up = entity.Get<Velocity>().vertical;
  if (ground != vec2(0)) {
    const vec3 flat = toWorld(ground);
    entity.Get<IRotatable>().AddRotation(turnBetween(flat, {flat.x, up, flat.z}));
  } else if (up != 0) {
    // Straight up or down, leaning like everything that stands.
    const glm::quat lean = glm::angleAxis(glm::radians(45.f), vec3(1, 0, 0));
    entity.Get<IRotatable>().Rotate(lean * turnBetween({1, 0, 0}, {0, up, 0}));
  }
}

}  // namespace Systems
