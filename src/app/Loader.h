#pragma once
// Runs the program from the start scene: builds the worlds, waits for the content, loads the scene in which runs are
// played, and from then on drives the worlds.

#include "app/FixedWorlds.h"
#include "app/RunControl.h"
#include "app/StartFailure.h"
#include "engine/loop/Task.h"
#include "engine/scene/Scene.h"

namespace App {

class Loader final : public Engine::Component {
 public:
  void Awake() override;
  void Start() override;
  void FixedUpdate() override;
  void Update() override;
  void OnDestroy() override;
  void OnApplicationFocus(bool hasFocus) override;
  void OnApplicationQuit() override;

 private:
  Engine::Task<void> LoadGame();

  Engine::Ref<Engine::SceneObject> _loadScreen;
  Engine::Ref<StartFailure> _failure;
  Engine::Subscription _retried;

  std::unique_ptr<RootWorld> _rootWorld;
  std::unique_ptr<InputWorld> _inputWorld;
  std::unique_ptr<RunControl> _run;

  EDITOR(Loader, Component, _loadScreen, _failure)
};

}  // namespace App
