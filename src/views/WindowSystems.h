#pragma once
// Spare work for what is far away. Each of these systems keeps a window on the ground and acts on the entities that
// leave or enter it. The screen's window is a little larger than the screen, so that nothing is seen to appear.

#include "data/Input.h"
#include "data/Markers.h"
#include "data/MovementContracts.h"
#include "data/Persistence.h"
#include "data/Projectiles.h"
#include "data/SceneLinks.h"
#include "data/Systems.h"

namespace Systems {

class AWindowSystem : public AEntitySetSystem {
 public:
  using AEntitySetSystem::AEntitySetSystem;
  void Init() override;

 protected:
  // The window's size for a screen, both in ground units.
  virtual glm::vec2 CalculateSize(glm::vec2 screen) const { return screen; }
  bool IsInside(glm::vec2 position) const;
  void CentreOnCamera();
  // Gives `Marker<T>` to all that the system ever acts on, for those who ask whether T is kept right for them.
  template <class T>
  void MarkMembers() {
    const auto mark = [](Entity member) {
      if (!member.Has<Marker<T>>()) member.Set<Marker<T>>();
    };
    for (const Entity member : std::vector(Set->GetEntities().begin(), Set->GetEntities().end())) mark(member);
    _marking = Set->EntityAdded.Subscribe(mark);
  }

  glm::vec2 _centre{0};

 private:
  void Watch(World* input);
  void Resize(const Components::Input::Window& screen);

  glm::vec2 _extents{0};  // half its size
  Subscription _inputWorld, _resolution, _marking, _saving, _restored;
};

// Marks what the camera can't see as OutOfView.
class ACameraWindowSystem : public AWindowSystem {
 public:
  using Query = Filters<Without<Disposing>>;
  using AWindowSystem::AWindowSystem;
  void Init() override;

 protected:
  glm::vec2 CalculateSize(glm::vec2 screen) const override;
  void PreUpdate(float) override { CentreOnCamera(); }
  void Update(float dt, Entity entity) override;
  virtual void OnLeft(Entity entity) = 0;  // the window
  virtual void OnEntered(Entity entity) = 0;
  virtual void OnRemoved(Entity entity);  // from the system's set

 private:
  Subscription _removed;
};

// Draws nothing of units and things outside the camera's window.
class OutOfViewSystem final : public ACameraWindowSystem {
 public:
  using Query = Filters<ACameraWindowSystem::Query, With<AnimationReady, Position, ScenoComponent, IRenderable>,
                        Without<PlayerComponent, Ray>>;
  using ACameraWindowSystem::ACameraWindowSystem;
  void Init() override;

 protected:
  void OnLeft(Entity entity) override { entity.Get<IRenderable>().SetRenderersEnabled(false); }
  void OnEntered(Entity entity) override { entity.Get<IRenderable>().SetRenderersEnabled(true); }
  void OnRemoved(Entity entity) override;
};

// Marks the enemies that are well in view, as long as the player has yet to be taught how to fight.
class FightingTutorialSystem final : public AWindowSystem {
 public:
  using Query = Filters<With<AnimationReady, Position, ScenoComponent, IRenderable, UnitClass>,
                        Without<PlayerComponent, Dying, Disposing>>;
  using AWindowSystem::AWindowSystem;
  void Init() override;

 protected:
  glm::vec2 CalculateSize(glm::vec2 screen) const override { return screen * 0.85f; }
  void PreUpdate(float) override { CentreOnCamera(); }
  void Update(float dt, Entity enemy) override;

 private:
  void Follow(const Profile& profile);

  Subscription _profile, _removed;
};

// Units that are out of view and a screen away from the player don't mind the crowd.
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

// Chooses the spawn point of the map that is nearest to the view and outside of it: it has an enabled `bool`.
class SpawnPointsVisibilitySystem final : public ACameraWindowSystem {
 public:
  using Query = Filters<ACameraWindowSystem::Query, With<Position, SpawnPoint>>;
  explicit SpawnPointsVisibilitySystem(World& root);

 protected:
  void PreUpdate(float dt) override;
  void OnLeft(Entity) override { _recalculate = true; }
  void OnEntered(Entity point) override { _recalculate |= point.IsEnabled<bool>(); }

 private:
  void Choose();

  bool _recalculate = true;
  glm::vec2 _lastCheckPosition{0};
  EntitySet& _outOfViewSet;
};

}  // namespace Systems
