#pragma once
// The whole program without a window, run from its start scene with a data folder of its own.

#include "assets/ContainerManager.h"
#include "data/Messages.h"
#include "engine/audio/Audio.h"
#include "engine/device/Application.h"
#include "engine/device/Controls.h"
#include "engine/device/Screen.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Scene.h"
#include "tutorial/TutorialRoot.h"
#include "worlds/Screens.h"
#include "worlds/WorldManager.h"

namespace App {

class Program {
 public:
  // Started, and in its first level unless something is wrong.
  Program() : Program(Engine::Loop::Pace::Driven) {
    for (int i = 0; i < 60 && !Engine::Scenes::find("Game"); ++i) loop.Step();
    Step(0.1f);
  }
  // Before its first frame.
  explicit Program(Engine::Loop::Pace pace) : loop(pace) {
    std::filesystem::remove_all(_folder);
    Engine::Application::setDataFolder(_folder);
    DataAccess::AssetContainers::ContainerManager::Instance()
        .Release();  // others may have forgotten what it had loaded
    Engine::Screen::setWindowed({640, 360});
    Engine::Scenes::load("Start");
  }
  ~Program() {
    for (Engine::Scene* scene : std::vector(Engine::Scenes::loaded().begin(), Engine::Scenes::loaded().end()))
      Engine::Scenes::unload(*scene);
    std::filesystem::remove_all(_folder);
  }

  Norvec::World& GetInput() const { return *Managers::WorldManager::GetWorld(Global::Worlds::INPUT); }
  Norvec::World* TryGetGame() const { return Managers::WorldManager::GetWorld(Global::Worlds::GAME); }
  Norvec::World& GetGame() const { return *TryGetGame(); }

  void Begin(const std::string& level) {
    GetInput().Publish(Data::Messages::BackCommandMessage{Global::UI::ScreenType::None});
    GetInput().Publish(Data::Messages::RestartMessage{level, "3"});
  }
  void Step(float seconds) {
    for (float left = seconds; left > 0; left -= static_cast<float>(Engine::Clock::drivenFrame)) loop.Step();
  }

  const Engine::Subscription experienced = Tutorials::knowEverything();
  Engine::Loop loop;
  Engine::Audio audio{loop};
  Engine::Controls controls{loop};

 private:
  const std::filesystem::path _folder = std::filesystem::temp_directory_path() / fmt::format("quib-{}", getpid());
};

}  // namespace App
