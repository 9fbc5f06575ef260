// The program: the devices, then the game, then frames until somebody quits.

#include <csignal>
#include <optional>
#include <string_view>

#include "app/DriveWorlds.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Console.h"
#include "engine/canvas/Interface.h"
#include "engine/device/Application.h"
#include "engine/device/Controls.h"
#include "engine/device/Drive.h"
#include "engine/device/Window.h"
#include "engine/draw/Display.h"
#include "engine/scene/Scene.h"

using namespace Engine;

namespace {

int run(std::span<char* const> arguments) {
  std::optional<Drive> drive;
  if (arguments.size() == 4 && std::string_view(arguments[1]) == "-drive") drive.emplace(arguments[2], arguments[3]);

  Loop loop(drive ? Loop::Pace::Driven : Loop::Pace::Play);
  Window window(loop, "Quib", drive ? drive->GetWindowSize() : glm::ivec2(1280, 720));
  Display display(loop, window);
  if (drive) {
    App::addWorldCommands(*drive);
    drive->Start(loop, display);
  }
  Interface interface(loop);
  Console console(loop);
  Controls controls(loop);
  Audio audio(loop);

  Scenes::load(drive ? drive->GetScene() : "Start");
  loop.Run();
  return drive && drive->HasFailed();
}

}  // namespace

int main(int count, char** arguments) {
  try {
    return run({arguments, static_cast<size_t>(count)});
  } catch (const std::exception& error) {
    Log::exception(error);
    if (count == 1) Application::tell(fmt::format("The game cannot start.\n{}", error.what()));
    return 1;
  }
}
