#pragma once
// Colours that lie over a unit's picture: a flash when it is hurt, and the tint of a status as long as that lasts. The
// latest one shows. Tints that it covers wait, and come back once it is over.

#include "data/Messages.h"
#include "data/SceneLinks.h"
#include "data/Systems.h"
#include "engine/draw/SpriteRenderer.h"

namespace Data::Components::Visuals {
struct Gradient {
  ECS(256, 4096, true)
  EntityLink source;
  GradientTex tex{};
  Num startTime;
  float threshold = 1, speed = 1;
};
struct NotBlinkOnHits {
  SAVED(Never)
};
}  // namespace Data::Components::Visuals

namespace Systems {

// The tints under a unit's Gradient, the oldest first.
struct CoveredGradients {
  SAVED(Never)
  std::vector<Gradient> gradients;
};

// Each frame, shows the colours and ends those whose time or status is over.
class GradientShaderSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Gradient, SceneRef<Engine::SpriteRenderer>>, Without<Disposing>>;
  explicit GradientShaderSystem(World& world);
  void Init() override;
  void Run(float dt) override;

 protected:
  void Update(float dt, Entity unit) override;

 private:
  void Tint(Entity status) const;
  void Uncover(Entity unit) const;

  const TimeComponent& _time;
  EntitySet& _asking;  // statuses that want to tint their owner, in the order in which they began
  Subscription _ended;
};

// Each step, lets those flash who were hurt in it. A flash runs to its end, however many hits follow.
class DamageHitSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<DamageAccumulator>, Without<NotBlinkOnHits, Constructing, Disposing>>;
  explicit DamageHitSystem(World& world);

 protected:
  void Update(float dt, Entity unit) override;

 private:
  const TimeComponent& _time;
};

}  // namespace Systems
