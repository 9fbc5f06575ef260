// The program: the devices, then the game, then frames until somebody quits.

#include <malloc.h>

#include <optional>
#include <string>

#include "app/DriveWorlds.h"
#include "app/FailureScreen.h"
#include "console/Commands.h"
#include "console/DeveloperKeys.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Console.h"
#include "engine/canvas/Interface.h"
#include "engine/device/Application.h"
#include "engine/device/Controls.h"
#include "engine/device/Drive.h"
#include "engine/device/Window.h"
#include "engine/draw/Display.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Content.h"
#include "engine/scene/Scene.h"
#include "worlds/TimeManager.h"

using namespace Engine;

namespace {

// 0, or 1 when a driven run has failed or the game needed an answer that nobody could give.
int run(std::span<const std::string> arguments) {
  if (!is_directory(Content::root()))
    throw FileNotFoundError(
        fmt::format("There is no folder \"{}\" here. Start the game from its own folder.", Content::root().string()));
  std::optional<Drive> drive;
  const auto driven = std::ranges::find(arguments, "-drive");
  if (arguments.end() - driven > 2) drive.emplace(driven[1], driven[2]);
  Application::claimDataFolder();

  Loop loop(drive ? Loop::Pace::Driven : Loop::Pace::Play);
  Window window(loop, "Quib", drive ? drive->GetWindowSize() : glm::ivec2(1280, 720));
  if (window.IsVisible()) window.SetIcon(*Assets::load<Sprite>("Creatures/Quib/hero-0"));
  Display display(loop, window);
  if (drive) {
    App::addWorldCommands(*drive);
    drive->Start(loop, display);
  }
  Controls controls(loop);
  Interface interface(loop);
  Console console(loop, DeveloperConsole::isForDevelopers());
  DeveloperConsole::addCommands(console);
  const Subscription held = Console::Toggled.Subscribe([](bool isOpen) { Managers::TimeManager().Hold(isOpen); });
  Audio audio(loop);

  // A failure that nobody can answer ends the program. A script that has announced it can.
  bool isStuck = false;
  const auto shown = App::FailureScreen::Shown.Subscribe([&] {
    isStuck = drive ? drive->HasFailed() : !window.IsVisible();
    if (isStuck) loop.Quit();
  });
  Scenes::load(drive ? drive->GetScene() : "Start");
  while (drive && !loop.IsQuitting()) loop.Step(drive->GetFrame());
  loop.Run();
  while (!Scenes::loaded().empty()) Scenes::unload(*Scenes::loaded().front());  // they may use all devices to the last
  return isStuck || (drive && drive->HasFailed());
}

}  // namespace

int main(int count, char** words) {
  // Pictures of maps take 20 MB and go with their run. The allocator would learn to keep such blocks among small ones,
  // and after an hour hold twice the memory that is in use.
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  Application::setArguments({words + 1, words + count});
  const std::vector<std::string>& arguments = Application::arguments();
  try {
    return run(arguments);
  } catch (const std::exception& error) {
    Log::exception(error);
    if (std::ranges::find(arguments, "-drive") == arguments.end())
      Application::tell(fmt::format("The game cannot start.\n{}", error.what()));
    return 1;
  }
}
