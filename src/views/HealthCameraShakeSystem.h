#pragma once
// Asks for a shake of the camera when a single step takes more than half of the player's health.

#include "data/Messages.h"
#include "data/Systems.h"

namespace Systems {

class HealthCameraShakeSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<PlayerComponent>, WhenChanged<Health>, Without<Disposing>>;
  // `shakeName` is that of a row.
  HealthCameraShakeSystem(World& world, const std::string& shakeName);

 private:
  void Update(float, Entity player) override;

  const Messages::CameraShakeMessage _shake;
  float _share = 1;  // of the full health that there was
};

}  // namespace Systems
