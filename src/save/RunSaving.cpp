#include "save/RunSaving.h"

#include "data/Messages.h"
#include "engine/Log.h"
#include "save/SaveGameManager.h"
#include "save/SaveLoadInputState.h"
#include "worlds/Screens.h"
#include "worlds/WorldManager.h"

namespace Save {

using Managers::WorldManager;
using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;

std::string saveRun(World& input, const std::string& fileName, SavePace pace) {
  SaveLoadInputState state(fileName);
  World* game = WorldManager::GetWorld(Worlds::GAME);
  if (!game || !state.Lock()) return {};
  World& root = *WorldManager::GetWorld(Worlds::ROOT);
  auto& saves = root.Get<SaveGameManager>();
  const auto tell = [&input, &saves](const std::string& mistake) {
    if (saves.IsNewFailure()) input.Publish(FailureMessage{"Failure.RunNotSaved", mistake});
  };
  std::string mistake;
  try {
    for (World* world : {&input, &root, game}) world->Publish(BeforeSaveMessage{});
    game->LineUp();
    pace == SavePace::AtOnce ? saves.Save(*game, fileName) : saves.SaveLater(*game, fileName, tell);
  } catch (const std::exception& error) {
    Engine::Log::exception(error);
    mistake = error.what();
  }
  input.Publish(AfterSaveMessage{});
  state.Unlock();
  if (!mistake.empty()) tell(mistake);
  return mistake;
}

Engine::Task<void> loadRun(std::string fileName) {
  SaveLoadInputState state(fileName);
  if (!state.Lock()) co_return;
  World& input = *WorldManager::GetWorld(Worlds::INPUT);
  input.Publish(StopSessionMessage{});
  std::shared_ptr<World> game;
  std::string mistake;
  try {
    game = co_await WorldManager::Get<SaveGameManager>(Worlds::ROOT).LoadAsync(fileName);
    if (!game) throw Engine::InvalidOperationError(fmt::format("The file \"{}\" is none of this game", fileName));
  } catch (const std::exception& error) {
    Engine::Log::exception(error);
    mistake = error.what();
  }
  state.Unlock();
  if (game) {
    input.Publish(RestoreSessionMessage{game});
    if (WorldManager::GetWorld(Worlds::GAME) == game.get()) {
      for (World* world : {WorldManager::GetWorld(Worlds::ROOT), game.get()}) world->Publish(RestoredSessionMessage{});
      game->LineUp();
    }
  } else {
    input.Publish(ResumeMessage{});  // the run that was stopped, if there is one, goes on
    if (!WorldManager::GetWorld(Worlds::GAME)) input.Publish(CommandMessage{Global::UI::Command::MainMenu});
    input.Publish(FailureMessage{"Failure.RunNotRead", mistake});
  }
}

}  // namespace Save
