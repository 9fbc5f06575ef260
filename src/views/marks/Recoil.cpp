#include "views/marks/Recoil.h"

#include "core/VectorUtils.h"
#include "views/hosts/UnitAnimatorHost.h"

namespace Systems {

constexpr float JOLT = 3, THROW = 11;                  // pixels
constexpr float JOLT_TIME = 0.14f, THROW_TIME = 0.2f;  // seconds

RecoilSystem::RecoilSystem(World& world)
    : AEntitySetSystem(world),
      _time(world.Get<TimeComponent>()),
      _players(world.GetEntities().With<PlayerComponent, Position>().Without<Disposing>().SharedSet()) {}

void RecoilSystem::Update(float, Entity unit) {
  const Gradient& flash = unit.Get<Gradient>();
  auto* view = dynamic_cast<ScenoComponents::UnitAnimatorHost*>(&unit.Get<IUnit>());
  if (flash.tex != GradientTex::GetHit || !view || _players.Count() == 0) return;
  const glm::vec2 away = directionOf(unit.Get<Position>().value - _players.GetEntities()[0].Get<Position>().value);
  const float age = _time.time - flash.startTime;
  if (unit.Has<Dying>()) {
    const float left = 1 - std::min(age / THROW_TIME, 1.f);
    view->Shift(away * THROW * (1 - left * left));
  } else {
    view->Shift(away * JOLT * std::sin(glm::pi<float>() * std::min(age / JOLT_TIME, 1.f)));
  }
}

}  // namespace Systems
