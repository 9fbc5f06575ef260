#pragma once
// Spare work for what is far away. Each of these systems keeps a window on the ground and acts on the entities that
// leave or enter it. The screen's window is a little larger than the screen, so that nothing is seen to appear.

#include "data/Input.h"
#include "data/Markers.h"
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
  // With `part` below 1: in the inner part of it.
  bool IsInside(glm::vec2 position, float part = 1) const;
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

}  // namespace Systems
