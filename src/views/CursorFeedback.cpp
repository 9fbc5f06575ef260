#include "views/CursorFeedback.h"

#include "data/Messages.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Layers.h"
#include "engine/shape/Collider.h"
#include "worlds/SceneObjectPool.h"
#include "worlds/WorldManager.h"

namespace Systems {
namespace {

constexpr float HALF_SIDE = 21;         // of the square around the cursor that is looked at, in ground units
constexpr float CROWDED_AREA = 705.6f;  // of it that units cover: 40 %
constexpr int CROWD = 20;               // units that are one however small they are
constexpr float LOOK_INTERVAL = 0.1f, GROW_TIME = 0.2f;  // seconds

glm::vec2 groundUnder(const ICursor& cursor, const Engine::Camera& camera) {
  return toGround(camera.ViewportToWorld(cursor.GetViewportPosition()));
}

// How much of a unit lies in the square, as if units were square themselves.
float coveredBy(glm::vec2 offset, float radius) {
  if (radius <= 0) return 0;
  const glm::vec2 parts = glm::clamp((HALF_SIDE + radius - glm::abs(offset)) / (2 * radius), 0.f, 1.f);
  return glm::pi<float>() * radius * radius * parts.x * parts.y;
}

bool isCrowded(glm::vec2 centre, const Engine::Camera& camera) {
  std::array<Engine::Collider*, 40> found;
  const int count = Engine::Colliders::inBox(toWorld(centre), glm::vec3(HALF_SIDE), camera.GetTransform().GetRotation(),
                                             Engine::Layers::mask("Units"), found);
  int units = 0;
  float area = 0;
  for (const Engine::Collider* collider : std::span(found).first(static_cast<size_t>(count))) {
    const Entity unit = Managers::entityOf(*collider);
    if (!unit.IsAlive() || unit.Has<Disposing>()) continue;
    if (unit.Has<PlayerComponent>()) return false;
    if (!unit.Has<RVOAgent>() || !unit.Has<Position>()) continue;
    ++units;
    area += coveredBy(unit.Get<Position>().value - centre, unit.Get<RVOAgent>().radius);
  }
  return units >= CROWD || area >= CROWDED_AREA;
}

}  // namespace

void CursorEnlargeSystem::Update(float dt, Entity entity) {
  const ICursor* cursor = entity.Get<Components::Input::Cursor>().cursor.Get();
  const auto* component = dynamic_cast<const Engine::Component*>(cursor);
  const Engine::Camera* camera = Engine::Camera::GetMain();
  if (!component || !camera) return;
  const float before = _size;
  if (cursor->GetCursorType() != Global::UI::CursorType::Crosshair) {
    _size = 1;
  } else {
    _untilLook -= dt;
    if (_untilLook <= 0) {
      _untilLook = LOOK_INTERVAL;
      // Units stand up from their places, so those a little nearer to the viewer are meant.
      _isCrowded = isCrowded(groundUnder(*cursor, *camera) - glm::vec2(0, HALF_SIDE / 2 * Const::UnZStretch), *camera);
    }
    _size = std::clamp(_size + (_isCrowded ? dt : -dt) / GROW_TIME, 1.f, 2.f);
  }
  if (_size != before) component->GetTransform().SetLocalScale(glm::vec3(_size));
}

UnderCursorSystem::UnderCursorSystem(World& world) : AEntitySetSystem(world) {
  if (World* input = Managers::WorldManager::GetWorld(Worlds::INPUT))
    _cursors = &input->GetEntities().With<Components::Input::Cursor>().SharedSet();
}

void UnderCursorSystem::Update(float, Entity player) {
  const Engine::Camera* camera = Engine::Camera::GetMain();
  if (!camera || !_cursors) return;
  const float radius = player.Get<RVOAgent>().radius;
  const glm::vec2 body = player.Get<Position>().value + glm::vec2(0, 0.6f * radius);
  bool isOver = false;
  for (const Entity entity : _cursors->GetEntities())
    if (const ICursor* cursor = entity.Get<Components::Input::Cursor>().cursor.Get())
      isOver |= glm::distance(groundUnder(*cursor, *camera), body) < radius;
  if (isOver == std::exchange(_isOver, isOver)) return;
  isOver ? _world.Publish(Messages::EnterUnitMessage{player}) : _world.Publish(Messages::ExitUnitMessage{player});
}

}  // namespace Systems
