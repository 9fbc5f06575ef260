#pragma once
// Units that are out of view and a screen away from the player don't mind the crowd.

#include "movement/WindowSystem.h"

namespace Systems {

class NoRvoSystem final : public AWindowSystem {
 public:
  using Query = Filters<With<OutOfView, RVOAgent, Position>, Without<Dying, PlayerComponent>>;
  explicit NoRvoSystem(World& world);
  void Init() override;

 protected:
  glm::vec2 CalculateSize(glm::vec2 screen) const override { return screen * 2.f; }
  void PreUpdate(float dt) override;
  void Update(float dt, Entity unit) override;

 private:
  void Unblock(Entity unit) const;  // it may have walked into an obstacle

  EntitySet& _playerSet;
};

}  // namespace Systems
