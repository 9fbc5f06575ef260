#pragma once
// Marks the enemies that are well in view, as long as the player has yet to be taught how to fight.

#include "data/Persistence.h"
#include "movement/WindowSystem.h"

namespace Systems {

class FightingTutorialSystem final : public AWindowSystem {
 public:
  using Query = Filters<With<AnimationReady, Position, ScenoComponent, IRenderable, UnitClass, TargetType>,
                        Without<PlayerComponent, Dying, Disposing>>;
  using AWindowSystem::AWindowSystem;
  void Init() override;

 protected:
  glm::vec2 CalculateSize(glm::vec2 screen) const override { return screen * 0.85f; }
  void PreUpdate(float) override { CentreOnCamera(); }
  void Update(float dt, Entity unit) override;

 private:
  void Follow(const Profile& profile);

  Subscription _profile, _removed;
};

}  // namespace Systems
