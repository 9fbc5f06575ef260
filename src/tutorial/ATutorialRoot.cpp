#include "tutorial/ATutorialRoot.h"

#include "engine/scene/Scene.h"
#include "input/devices/Actions.h"
#include "worlds/WorldManager.h"

namespace Tutorials {

namespace {

// The keys that texts name: content/Input.json may have others, and French keyboards do.
Core::TextVariables keysOf() {
  using namespace Global::InputActionIds;
  using InputRouting::keyOf;
  return {
      {"up", keyOf(MoveVertical)},         {"down", keyOf(MoveVertical, -1)}, {"left", keyOf(MoveHorizontal, -1)},
      {"right", keyOf(MoveHorizontal)},    {"aim", keyOf(AutoAim)},           {"previous", keyOf(NavigateLeftZone2)},
      {"next", keyOf(NavigateRightZone2)}, {"upgrade", keyOf(InteractNext)},  {"skip", keyOf(CustomInteract2)}};
}

}  // namespace

using Data::Messages::BackCommandMessage;
using Data::Messages::CommandMessage;
using Managers::WorldManager;

void ATutorialRoot::Start() {
  _inputWorld = WorldManager::GetWorld(Global::Worlds::INPUT);
  _screens = Engine::Scenes::findComponent<UI::UIScreenController>();
  _vars = std::make_shared<Core::TextVariables>(keysOf());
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
  if (!game && _current && _current->BelongsToRun()) _current->Abandon();
  SubscribeNextTutorial();
}

bool ATutorialRoot::Begin(const ATutorial& original) {
  Engine::SceneObject& object = Engine::Instantiate(original.GetObject(), &GetObject());
  try {
    _current = &object.GetComponent<ATutorial>();
    if (_current->Prepare(*this, _vars)) {
      Announce(true);
      _current->Begin();
      return true;
    }
    _current = nullptr;
  } catch (const std::exception& error) {  // the game goes on without it
    Engine::Log::exception(error, original.GetObject().name);
    End(false);
  }
  Engine::Destroy(object);
  return false;
}

void ATutorialRoot::End(bool isCompleted) {
  _current = nullptr;
  OnTutorialDeactivated(isCompleted);
  Announce(false);
  _inputWorld->Publish(UI::TutorialDeactivatedMessage{isCompleted});
  if (!isCompleted) SubscribeNextTutorial();
}

}  // namespace Tutorials
