#include "views/HealthCameraShakeSystem.h"

#include "database/Tables.h"

namespace Systems {

static Messages::CameraShakeMessage shakeOf(const Database::Shake& row) {
  return {row.amplitude(), row.frequency(), row.time()};
}

HealthCameraShakeSystem::HealthCameraShakeSystem(World& world, const std::string& shakeName)
    : AEntitySetSystem(world), _shake(shakeOf(Database::Shake::Require(shakeName))) {}

void HealthCameraShakeSystem::Update(float, Entity player) {
  const auto& health = player.Get<Health>();
  const float before = std::exchange(_share, health.current / health.max);
  if (before - _share > 0.5f) _world.Publish(_shake);
}

}  // namespace Systems
