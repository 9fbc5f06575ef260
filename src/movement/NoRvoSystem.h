#pragma once
// Units that are a screen away from the player don't mind the crowd, nor obstacles. They mind both again once they are
// well within that distance and stand where one can stand, or are about to be seen. What the camera sees isn't asked:
// that depends on frames, and a run must not.

#include "data/MovementContracts.h"
#include "movement/WindowSystem.h"

namespace Systems {

class NoRvoSystem final : public AWindowSystem {
 public:
  using Query = Filters<With<RVOAgent, Position>, Without<Dying, PlayerComponent>>;
  explicit NoRvoSystem(World& world);
  void Init() override;

 protected:
  glm::vec2 CalculateSize(glm::vec2 screen) const override { return screen * 2.f; }
  void PreUpdate(float dt) override;
  void Update(float dt, Entity unit) override;

 private:
  void OnRemoved(Entity unit);  // from the system's set
  void Leave(Entity unit);
  void Return(Entity unit);
  void ReturnToFreePlace(Entity unit);

  EntitySet& _playerSet;
  IObstacleManager& _obstacles;
  Subscription _removed;
};

}  // namespace Systems
