#pragma once
// Icons of the player's timed statuses. They are full at first, run dry from the top as the time passes, and vanish
// with a clip of their own. They stand in the row of their pool, next to others of their kind.

#include "data/SceneLinks.h"
#include "data/Systems.h"
#include "engine/canvas/Image.h"

namespace Data::Components::Visuals::UI {
struct IconLink {
  ECS(32, 4096)
  SAVED(Never)
  EntityLink icon;
};
}  // namespace Data::Components::Visuals::UI
namespace Data::Components {
using Visuals::UI::IconLink;
}

namespace Systems {

class DrawStatusIconSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Icon, StatusIconKind, Lifetime>, Without<Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Init() override;

 protected:
  void Update(float dt, Entity icon) override;

 private:
  Subscription _ended;
};

}  // namespace Systems

namespace ScenoComponents {

class StatusIconView final : public Engine::Component, public Data::IAnimationEventReceiver {
 public:
  void Show(Data::Entity view, const Data::Components::Icon& icon, Data::StatusIconKind kind);
  void SetTimeLeft(float part);
  void End();
  void Process(const std::string& event, const Data::Components::SimpleAnimation& animation,
               Data::Components::SimpleAnimation& next) override;

 private:
  void StandBesideKin();

  Engine::Ref<Engine::Image> _icon, _backRenderer;  // what is left of it, over a pale one

  Data::Entity _view;
  Data::StatusIconKind _kind{};
  std::string _animations;

  EDITOR(StatusIconView, Component, _icon, _backRenderer)
};

}  // namespace ScenoComponents
