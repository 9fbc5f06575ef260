#include "app/check/ContentMistakes.h"
#include "engine/Log.h"
#include "engine/audio/Audio.h"
#include "engine/device/Application.h"
#include "engine/device/Controls.h"
#include "engine/device/Screen.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Scene.h"
#include "tutorial/TutorialRoot.h"

namespace App {

using namespace Engine;

std::vector<std::string> findStartMistakes() {
  constexpr int FRAMES = 180;  // it takes some to get there, and the first enemies come
  const auto folder = std::filesystem::temp_directory_path() / fmt::format("quib-check-{}", getpid());
  Application::setDataFolder(folder);
  LogCapture log;
  {
    Loop& loop = Loop::Get();
    const Subscription experienced = Tutorials::knowEverything();
    Audio audio(loop);
    Controls controls(loop);
    Screen::setWindowed({640, 360});
    Scenes::load("Start");
    for (int frame = 0; frame < FRAMES; ++frame) loop.Step();
    while (!Scenes::loaded().empty()) Scenes::unload(*Scenes::loaded().front());
  }
  std::filesystem::remove_all(folder);

  std::vector<std::string> mistakes;
  for (const auto& entry : log.lines)
    if (entry.level >= LogLevel::Error) mistakes.push_back(fmt::format("The game does not start: {}", entry.text));
  return mistakes;
}

}  // namespace App
