#pragma once
// The small health bars over mini-bosses. Each is an entity that its unit owns. While the unit is in view, the bar has
// an object on the canvas of its pool; otherwise the object waits in the pool.

#include "data/SceneLinks.h"
#include "data/Systems.h"
#include "engine/canvas/Image.h"

namespace Data::Components::Visuals::UI {
struct HPBar {
  ECS(32, 4096)
  SAVED(Never)
  float yOffset{};  // over its owner's feet, in ground units
};
}  // namespace Data::Components::Visuals::UI
namespace Data::Components {
using Visuals::UI::HPBar;
}

namespace Systems {

// Gives a bar to each mini-boss that appears: a boss that lives without deciding the level. Each step, lets the bars
// follow the health of their units, come and go with them, and end when they die.
class HPBarSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<HPBar, Owner>, Without<Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Init() override;
  void Update(float, Entity bar) override;

 private:
  Subscription _spawned, _restored;
};

// Each frame, puts bars over the heads of their units, as these are shown now.
struct DrawHPBarSystem final : AEntitySetSystem {
  using Query = Filters<With<ScenoComponent, HPBar, Owner>, Without<Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity bar) override;
};

}  // namespace Systems

namespace ScenoComponents {

class HPBarView final : public Engine::Component, public Data::IHPBar {
 public:
  Engine::Image& GetHealthImage() override { return *_healthImage; }

 private:
  Engine::Ref<Engine::Image> _healthImage;  // filled as far as there is health
  EDITOR(HPBarView, Component, _healthImage)
};

}  // namespace ScenoComponents
