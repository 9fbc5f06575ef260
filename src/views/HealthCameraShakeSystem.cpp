#include "views/HealthCameraShakeSystem.h"

#include "database/Tables.h"

namespace Systems {

static Messages::CameraShakeMessage shakeOf(const Database::Shake& row) {
  return {row.amplitude(), row.frequency(), row.time()};
}

static float shareOf(const Health& health) { return health.current / health.max; }

HealthCameraShakeSystem::HealthCameraShakeSystem(World& world, const std::string& shakeName)
    : AEntitySetSystem(world), _shake(shakeOf(Database::Shake::Require(shakeName))) {
  const auto restored = world.GetEntities().With<PlayerComponent, Health>().AsSet();
  if (restored->Count() > 0) _share = shareOf(restored->GetEntities()[0].Get<Health>());
}

void HealthCameraShakeSystem::Update(float, Entity player) {
  const float before = std::exchange(_share, shareOf(player.Get<Health>()));
  if (before - _share > 0.5f) _world.Publish(_shake);
}

}  // namespace Systems
