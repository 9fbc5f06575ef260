#include "input/devices/CursorSystems.h"

#include "assets/ContainerManager.h"
#include "data/Messages.h"
#include "data/Persistence.h"
#include "data/SceneLinks.h"
#include "engine/draw/Camera.h"
#include "worlds/WorldManager.h"

namespace Systems::Input {

using namespace Data;
using namespace Data::Components::Input;
using namespace Data::Messages;
using Engine::Camera;
using Global::Input::Device;
using Managers::WorldManager;

CursorCreationSystem::CursorCreationSystem(World& input) : _inputWorld(input) {
  if (Engine::Scenes::active().name == "Game") {
    Create(Engine::Scenes::active());
    return;
  }
  _sceneLoaded = Engine::Scenes::Loaded.Subscribe([this](Engine::Scene& scene) {
    if (scene.name != "Game") return;
    _sceneLoaded.Dispose();
    Create(scene);
  });
}

void CursorCreationSystem::Create(Engine::Scene& scene) {
  using DataAccess::AssetContainers::ContainerManager;
  Engine::SceneObject& object = Engine::Instantiate(ContainerManager::Templates().CursorTemplate());
  scene.Take(object);
  const Entity entity = _inputWorld.CreateEntity();
  entity.Set(Cursor{object.GetComponentInChildren<ICursor>(true)});
  if (auto* link = object.GetComponentInChildren<IEcsEntity>(true)) link->SetEntity(entity);
}

CursorPositionSystem::CursorPositionSystem(World& input)
    : _inputWorld(input), _cursorSet(input.GetEntities().With<Cursor>().SharedSet()) {
  _subscriptions.push_back(input.Subscribe<PauseMessage>([this](auto&) { SetPaused(true); }));
  _subscriptions.push_back(input.Subscribe<ResumeMessage>([this](auto&) { SetPaused(false); }));
  _subscriptions.push_back(input.Subscribe<InputSourceChangedMessage>([this](auto&) { Refresh(); }));
  _subscriptions.push_back(input.Subscribe<ResolutionChangedMessage>([this](auto&) { Refresh(); }));
  _subscriptions.push_back(_cursorSet.EntityAdded.Subscribe([this](Entity) { Refresh(); }));
  _subscriptions.push_back(WorldManager::SubscribeWorld(Worlds::GAME, [this](World* game) { WatchGame(game); }));
  Refresh();
}

void CursorPositionSystem::SetPaused(bool isPaused) {
  _paused = isPaused;
  Refresh();
}

void CursorPositionSystem::WatchGame(World* game) {
  _autoAimSub.Dispose();
  _playerSet.reset();
  if (!game) return Refresh();
  _playerSet = game->GetEntities()
                   .With<Data::Components::PlayerComponent, Data::Components::ScenoComponent>()
                   .Without<Data::Components::Constructing, Data::Components::Disposing>()
                   .AsSet();
  _autoAimSub = game->Subscribe<AutoAimMessage>([this](const AutoAimMessage& message) {
    _autoAim = message.enabled;
    Refresh();
  });
  _autoAim = game->Get<Data::Components::AutoAim>().enabled;
  Refresh();
}

ICursor* CursorPositionSystem::FindCursor() const {
  return _cursorSet.Count() > 0 ? _cursorSet.GetEntities()[0].Get<Cursor>().cursor.Get() : nullptr;
}

glm::vec2 CursorPositionSystem::ScreenSize() const {
  const auto& window = _inputWorld.Get<Window>();
  return glm::vec2(window.width, window.height) / static_cast<float>(std::max(window.uiScale, 1));
}

void CursorPositionSystem::Refresh() {
  const auto& source = _inputWorld.Get<InputSourceComponent>();
  const bool isAiming = _playerSet && !_paused;
  SetEnabled(isAiming ? !_autoAim : source.hasPointer);
  _freeMovement = source.hasPointer && (source.device == Device::KeyboardMouse || !isAiming);
  ICursor* cursor = FindCursor();
  if (!IsEnabled() && cursor) cursor->SetPosition(glm::vec3(-ScreenSize(), 0));
}

void CursorPositionSystem::Run(float) {
  ICursor* cursor = FindCursor();
  const Camera* camera = Camera::GetMain();
  if (!IsEnabled() || !cursor || !camera) return;
  const glm::vec2 size = ScreenSize();
  glm::vec2 offset;  // from the screen's centre
  if (_freeMovement) {
    const auto& input = _inputWorld.Get<InputComponent>();
    offset = size * (glm::vec2(camera->ScreenToViewport({input.mousePosition, 0})) - 0.5f);
  } else {
    glm::vec3 place{0};
    if (_playerSet && _playerSet->Count() > 0)
      if (const auto& object = _playerSet->GetEntities()[0].Get<Data::Components::ScenoComponent>().object)
        place = object->transform.GetPosition();
    offset = size * (glm::vec2(camera->WorldToViewport(place)) - 0.5f) +
             _inputWorld.Get<InputComponent>().lookDirection * RADIUS;
  }
  cursor->SetViewportPosition({offset / size + 0.5f, 0});
  cursor->SetPosition({offset, 0});
}

}  // namespace Systems::Input
