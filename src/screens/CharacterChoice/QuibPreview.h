#pragma once
// The creature as a run will show it, alive on a stage of its own far from the field: it has a small world to itself,
// and a camera that draws into a picture. It moves on real time, for screens stop the game.

#include "data/SceneLinks.h"
#include "database/Tables.h"
#include "ecs/World.h"
#include "engine/draw/Camera.h"
#include "views/hosts/PlayerAnimatorHost.h"

namespace Screens {

class QuibPreview final : public Engine::Component {
 public:
  // In the dress of those kinds of skills. It comes running from the left or the right, -1 or 1, or stands there.
  void Show(const Database::Unit& quib, Global::SkillType tags, float from);
  Engine::Camera& GetCamera() const { return *_camera; }

  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void Dress();
  void Face(glm::vec2 direction);

  Engine::Ref<Engine::Camera> _camera;
  Engine::Ref<ScenoComponents::PlayerAnimatorHost> _quib;

  std::unique_ptr<Norvec::World> _world;
  Norvec::Entity _eQuib;
  std::vector<std::unique_ptr<Norvec::ISystem>> _systems;
  const Database::Unit* _shown = nullptr;
  Global::SkillType _tags{};
  float _way = 0;  // left to run, in ground units to the right

  EDITOR(QuibPreview, Component, _camera, _quib)
};

}  // namespace Screens
