#pragma once
// Units that are a screen away from the player don't mind the crowd, nor obstacles. They mind both again once they are
// well within that distance and stand where one can stand, or are about to be seen. What the camera sees isn't asked:
// that depends on frames, and a run must not.

#include "data/MovementContracts.h"
#include "movement/WindowSystem.h"

namespace Systems {

// Of a unit that was about to be seen within an obstacle, and had to be put outside of the picture. Until it is about
// to be seen again it walks with the crowd, round the obstacle: else it would be put back there for ever.
struct SetBack {};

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
