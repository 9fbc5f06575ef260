#include "tutorial/ATutorialRoot.h"

#include "engine/scene/Scene.h"
#include "worlds/WorldManager.h"

namespace Tutorials {

using Data::Messages::BackCommandMessage;
using Data::Messages::CommandMessage;
using Managers::WorldManager;

void ATutorialRoot::Start() {
  _inputWorld = WorldManager::GetWorld(Global::Worlds::INPUT);
  _screens = Engine::Scenes::findComponent<UI::UIScreenController>();
  Keep(_inputWorld->Subscribe<CommandMessage>([this](const auto& message) {
    if (_current) _current->OnCommand(message.command);
  }));
  Keep(_inputWorld->Subscribe<BackCommandMessage>([this](const auto& message) {
    if (_current) _current->OnBackCommand(message.screen);
  }));
  Keep(WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) { OnGameWorld(game); }));
  if (!GetGameWorld()) SubscribeNextTutorial();
}

void ATutorialRoot::OnDestroy() {
  if (_current) Engine::Destroy(_current->GetObject());
}

Norvec::World* ATutorialRoot::GetGameWorld() const { return WorldManager::GetWorld(Global::Worlds::GAME); }

void ATutorialRoot::OnGameWorld(Norvec::World* game) {
  if (!game && _current && _current->BelongsToRun()) {
    Engine::SceneObject& object = _current->GetObject();
    End(false);
    Engine::Destroy(object);
  }
  SubscribeNextTutorial();
}

void ATutorialRoot::Begin(const Engine::SceneObject& original) {
  _current = Engine::Instantiate(original, &GetObject()).GetComponent<ATutorial>();
  if (!_current) throw Engine::ContentError(fmt::format("{} is no tutorial", original.name));
  Announce(true);
  try {
    _current->Begin(*this, _vars);
  } catch (const std::exception& error) {  // the game goes on without it
    Engine::Log::exception(error, original.name);
    Engine::SceneObject& object = _current->GetObject();
    End(false);
    Engine::Destroy(object);
  }
}

void ATutorialRoot::End(bool isCompleted) {
  _current = nullptr;
  OnTutorialDeactivated(isCompleted);
  Announce(false);
  _inputWorld->Publish(UI::TutorialDeactivatedMessage{isCompleted});
  if (!isCompleted) SubscribeNextTutorial();
}

}  // namespace Tutorials
