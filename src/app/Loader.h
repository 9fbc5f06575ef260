#pragma once
// Runs the program from the start scene: reads the tables, signs in, builds the worlds, waits for the content, opens
// the scene in which runs are played, and from then on drives the worlds. What fails on the way is tried again for as
// long as the player wants to.

#include "app/FailureScreen.h"
#include "app/FixedWorlds.h"
#include "app/RunControl.h"
#include "engine/scene/Scene.h"
#include "platform/AchievementsManager.h"
#include "platform/Standing.h"
#include "screens/Loading/LoadScreen.h"

namespace App {

class Loader final : public Engine::Component {
 public:
  // Where players begin. Driven runs begin in the first level unless their script asks for the menu.
  static inline std::optional<bool> beginsWithMenu;

  void Awake() override;
  void Start() override;
  void FixedUpdate() override;
  void Update() override;
  void OnDestroy() override;
  void OnApplicationFocus(bool hasFocus) override;
  void OnApplicationQuit() override;

 private:
  using Step = Engine::Task<> (Loader::*)();
  static bool BeginsWithMenu();

  Engine::Task<> Begin();
  Engine::Task<> Succeed(Step step, bool canTryAgain = true);
  Engine::Task<> ReadTables();
  Engine::Task<> ConnectPlatform();
  Engine::Task<> BuildWorlds();
  Engine::Task<> LoadContent();
  Engine::Task<> OpenGame();
  Engine::Task<> MakeScreens();
  Engine::Task<> Welcome();

  Engine::Task<> WarnIfNothingIsKept();
  Engine::Task<> WarnIfSignedOut();
  Engine::Task<> Explain(Data::Messages::FailureMessage message);
  std::string KeepAll();

  Engine::Ref<Screens::LoadScreen> _loadScreen;
  Engine::Ref<Engine::Text> _progress;
  Engine::Ref<FailureScreen> _failure;

  Engine::Task<> _content;  // on its way
  Platforms::Services _services;
  std::unique_ptr<RootWorld> _rootWorld;
  std::unique_ptr<InputWorld> _inputWorld;
  std::unique_ptr<RunControl> _run;
  std::unique_ptr<Platforms::AchievementsManager> _achievements;
  std::unique_ptr<Platforms::Standing> _standing;
  std::vector<Engine::Subscription> _subscriptions;

  EDITOR(Loader, Component, _loadScreen, _progress, _failure)
};

}  // namespace App
