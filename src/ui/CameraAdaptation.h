#pragma once
// Fit the cameras and the interface to the window and to the player's settings.

#include "data/Messages.h"
#include "data/Persistence.h"
#include "engine/canvas/Canvas.h"
#include "engine/draw/FollowCamera.h"
#include "engine/draw/SpriteRenderer.h"
#include "worlds/WorldManager.h"

namespace Data::Components {

// Where the camera stands, which a restored run goes on with: what is out of view depends on it.
struct CameraPlace {
  ECS(1)
  glm::vec3 value{};
};

}  // namespace Data::Components

namespace UI {

using namespace Data;
using Engine::OptionalRef;
using Engine::Ref;

// Hears of the window's size, at once and whenever it changes.
class WindowFollower : public Engine::Component {
 public:
  void Start() override;

 protected:
  virtual void Fit(const Components::Window& window) = 0;

 private:
  Norvec::Subscription _input, _resolution;
};

// Shows an interface in whole multiples of its pixels.
class CCanvasScaler final : public WindowFollower {
 protected:
  void Fit(const Components::Window& window) override;

 private:
  EDITOR(CCanvasScaler, Component)
};

// Keeps a frame to the part of the screen that is free of notches and rounded corners: take it for phones.
class CameraFrame final : public WindowFollower {
 protected:
  void Fit(const Components::Window& window) override;

 private:
  Ref<Engine::Rect> _frame;
  EDITOR(CameraFrame, Component, _frame)
};

// Enlarges a picture that is smaller than the window until it covers it.
class CoveringPicture final : public WindowFollower {
 protected:
  void Fit(const Components::Window& window) override;

 private:
  glm::vec2 _size{0};  // as content has it
  EDITOR(CoveringPicture, Component)
};

// Stretches a mask of 8 pixels over the whole picture: take it for sprites that must not show beside it.
class CameraViewport final : public WindowFollower {
 public:
  void Start() override;

 protected:
  void Fit(const Components::Window& window) override;

 private:
  Ref<Engine::SpriteMask> _mask;
  Ref<Engine::SpriteRenderer> _sr;  // shown as soon as the game runs
  EDITOR(CameraViewport, Component, _mask, _sr)
};

// Keeps an object in front of what stands at the height of another one: take it for signs over a crowd.
class MaintainCameraRelativePosition final : public Engine::Component {
 public:
  void LateUpdate() override;

 private:
  Ref<Engine::SceneObject> reference;
  EDITOR(MaintainCameraRelativePosition, Component, reference)
};

class CameraOrthoSize final : public WindowFollower {
 protected:
  void Fit(const Components::Window& window) override;

 private:
  OptionalRef<Engine::VirtualCamera> _virtualCamera;  // sized in the camera's place where there is one
  OptionalRef<Engine::Camera> _camera;

  EDITOR(CameraOrthoSize, Component, _virtualCamera, _camera)
};

// The camera goes with the player's creature, at once when the player wants a fixed camera, else with some play.
class FocusOnPlayer final : public Engine::Component {
 public:
  static constexpr float DEAD_ZONE = 0.2f;

  void Start() override;

 private:
  void WatchGame(Norvec::World* game);
  void Follow(Entity player);
  void SetFixed(bool isFixed);

  Ref<Engine::VirtualCamera> _virtualCamera;
  std::unique_ptr<Norvec::EntitySet> _set;  // while the player is waited for
  Norvec::Subscription _game, _added, _fixedCamera, _saving;

  EDITOR(FocusOnPlayer, Component, _virtualCamera)
};

}  // namespace UI
