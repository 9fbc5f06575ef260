#include "app/RunControl.h"

#include "assets/EntityFacade.h"
#include "data/Input.h"
#include "engine/Log.h"
#include "input/Actions.h"
#include "movement/crowd/Simulator.h"

namespace App {

using namespace Data::Messages;

RunControl::RunControl(WorldManager& input) : _input(input) {
  On<PauseMessage>([this](auto&) { Stop(); });
  On<StopSessionMessage>([this](auto&) { Stop(); });
  On<ResumeMessage>([this](auto&) { Resume(); });
  On<DestroySessionMessage>([this](auto&) { EndSoon(); });
  On<InputSourceDisconnectedMessage>([this](auto&) { Pause(); });
  // Until the game has a menu, the way into it only stops the run, and the same way leads back.
  On<CommandMessage>([this](const CommandMessage& message) {
    using enum Global::UI::Command;
    if (_game.GetWorld() && (message.command == GameMenu || message.command == Escape))
      InputRouting::press(*_input.GetWorld(), Global::InputActionIds::PauseOrResume);
  });
  On<RestartRecentMessage>([this](auto&) { BeginRecent(); });
  On<LoadGameMessage>([this](const LoadGameMessage& message) {
    _input.Stop();
    InputRouting::load(message.filename);
  });
  On<RestartMessage>([this](const RestartMessage& message) {
    Begin([this, message] {
      _game.Create();
      _game.GetWorld()->Set(LevelInfo{message.levelName, message.playerParamsName});
    });
  });
  On<RestoreSessionMessage>(
      [this](const RestoreSessionMessage& message) { Begin([this, message] { _game.Restore(message.world); }); });
}

void RunControl::Begin(const std::function<void()>& create) {
  _input.Stop();
  End();
  try {
    create();
    _game.Construct();
    RVO::Simulator::Instance().doStep();
    _interactions = std::make_unique<Managers::InteractionManager>(*_game.GetWorld());
  } catch (const std::exception& error) {
    Engine::Log::exception(error);
    End();
    _input.Resume();
    _input.GetWorld()->Publish(CommandMessage{Global::UI::Command::MainMenu});
    return;
  }
  Resume();
}

void RunControl::BeginRecent() {
  if (!_isReady) return;
  const Profile& profile = WorldManager::Get<Profile>(Worlds::ROOT);
  const std::string level = DataAccess::EntityFacade::GetLastUnlockedLevel(profile.achievements);
  _input.GetWorld()->Publish(RestartMessage{level, profile.currentQuib});
}

void RunControl::Stop() {
  _game.Stop();
  _input.Get<GameTime>().isPaused = true;
}

void RunControl::Resume() {
  _game.Resume();
  _input.Resume();
  _input.Get<GameTime>().isPaused = false;
}

void RunControl::Pause() {
  if (!_input.Get<GameTime>().isPaused) _input.GetWorld()->Publish(CommandMessage{Global::UI::Command::GameMenu});
}

// What hears of the end may ask for it once more.
void RunControl::End() {
  if (std::exchange(_isEnding, true)) return;
  _interactions.reset();
  _game.DisposeInternals(true);
  RVO::Simulator::Instance().Clear();
  _isEnding = false;
}

// Not from below the systems that are running.
void RunControl::EndSoon() {
  Stop();
  if (_isInFixedUpdate) {
    _shouldEnd = true;
  } else {
    End();
  }
}

void RunControl::FixedUpdate(float dt) {
  _isInFixedUpdate = true;
  _game.FixedUpdate(dt);
  _isInFixedUpdate = false;
  if (std::exchange(_shouldEnd, false)) End();
}

}  // namespace App
