#include "input/devices/PointingSystems.h"

#include "assets/ContainerManager.h"
#include "data/SceneLinks.h"
#include "engine/canvas/Console.h"
#include "engine/device/Controls.h"
#include "engine/device/Screen.h"
#include "engine/scene/Scene.h"
#include "input/devices/InputActionExtensions.h"
#include "worlds/WorldManager.h"

namespace Systems::Input {

using Engine::Camera;
using Engine::ControllerKind;
using Engine::Controls;
using Global::Input::Device;
using Managers::WorldManager;
namespace Devices = Engine::Devices;
namespace Ids = Global::InputActionIds;
namespace Extensions = InputRouting::InputActionExtensions;

// --- Axes

InputReceiverSystem::InputReceiverSystem(World& input) : _inputWorld(input) {
  Controls& controls = Controls::Get();
  for (const int id : {Ids::MoveHorizontal, Ids::MoveVertical})
    _subscriptions.push_back(controls.Moved(id).Subscribe([this] { OnMoveInput(); }));
  for (const int id : {Ids::LookHorizontal, Ids::LookVertical})
    _subscriptions.push_back(controls.Moved(id).Subscribe([this] { OnLookInput(); }));

  _subscriptions.push_back(Engine::Console::Toggled.Subscribe([this, &controls](bool isOpen) {
    SetEnabled(!isOpen);
    controls.SetMapsEnabled(!isOpen);
  }));

  World& root = *WorldManager::GetWorld(Worlds::ROOT);
  const auto& settings = root.Get<Data::Components::Settings>();
  _xAxisInverted = settings.InvertX;
  _yAxisInverted = settings.InvertY;
  _subscriptions.push_back(root.Subscribe<InvertAxisMessage>([this](const InvertAxisMessage& message) {
    _xAxisInverted = message.xAxis;
    _yAxisInverted = message.yAxis;
  }));
  _subscriptions.push_back(input.Subscribe<PauseMessage>([this](auto&) { _paused = true; }));
  _subscriptions.push_back(input.Subscribe<ResumeMessage>([this](auto&) { _paused = false; }));
}

glm::vec2 InputReceiverSystem::DirectionOf(std::string_view horizontal, std::string_view vertical) const {
  glm::vec2 axes = Controls::Get().GetAxes(horizontal, vertical);
  if (glm::length(axes) < 1e-5f) return {0, 0};
  if (_xAxisInverted) axes.x = -axes.x;
  if (_yAxisInverted) axes.y = -axes.y;
  return glm::normalize(axes);
}

void InputReceiverSystem::OnMoveInput() {
  _inputWorld.Get<InputComponent>().moveDirection = DirectionOf("MoveHorizontal", "MoveVertical");
}

void InputReceiverSystem::OnLookInput() {
  const glm::vec2 direction = DirectionOf("LookHorizontal", "LookVertical");
  if (direction != glm::vec2(0)) _inputWorld.Get<InputComponent>().lookDirection = direction;
}

void InputReceiverSystem::Run(float) {
  if (!IsEnabled()) return;
  glm::vec2 mouse = Devices::mousePosition();
  const glm::vec2 screen = Engine::Screen::size();
  if (!_paused && _xAxisInverted) mouse.x = screen.x - mouse.x;
  if (!_paused && _yAxisInverted) mouse.y = screen.y - mouse.y;
  _inputWorld.Get<InputComponent>().mousePosition = mouse;
}

// --- Resolution

ResolutionSystem::ResolutionSystem(World& input)
    : AComponentSystem(input), _settings(WorldManager::Get<Data::Components::Settings>(Worlds::ROOT)) {}

namespace {

int scaleOf(glm::ivec2 screen) {
  const glm::ivec2 fits = screen / REFERENCE_SIZE;
  return std::max(std::min(fits.x, fits.y), 1);
}

}  // namespace

Window ResolutionSystem::Measure(glm::ivec2 screen) {
  const int scale = scaleOf(screen);
  return {.width = screen.x,
          .height = screen.y,
          .uiScale = scale,
          .pixelWidth = screen.x / scale,
          .pixelHeight = screen.y / scale,
          .orthoSize = static_cast<float>(screen.y) / static_cast<float>(2 * scale)};
}

bool ResolutionSystem::LeavesRim(glm::ivec2 screen) {
  const glm::ivec2 cut = screen % scaleOf(screen);
  return cut.x > 0 && cut.y > 0;
}

void ResolutionSystem::Update(float, Window& window) {
  const glm::ivec2 whole = Engine::Screen::windowSize();
  if (whole.x < 1 || whole.y < 1) return;  // minimised
  // A picture of whole reference pixels takes the place of one that cuts them on all sides.
  const bool isStretched = _settings.Stretch && _settings.FullScreen && LeavesRim(whole);
  Engine::Screen::setPictureSize(isStretched ? whole - whole % scaleOf(whole) : whole);
  const glm::ivec2 screen = Engine::Screen::size();
  if (window.width == screen.x && window.height == screen.y) return;
  window = Measure(screen);
  _world.Publish(ResolutionChangedMessage{window});
}

// --- Devices

namespace {

Device deviceOf(Engine::PadFamily family) {
  switch (family) {
    case Engine::PadFamily::Xbox:
      return Device::XBOX;
    case Engine::PadFamily::Switch:
      return Device::Switch;
    case Engine::PadFamily::PlayStation:
      return Device::PS;
    case Engine::PadFamily::PlayStation5:
      return Device::PS5;
    default:
      return Device::GenericGamepad;
  }
}

}  // namespace

InputDeviceSystem::InputDeviceSystem(World& input) : _inputWorld(input) {
  _subscriptions.push_back(Controls::Get().LastUsedChanged.Subscribe([this] { Refresh(); }));
  _subscriptions.push_back(Devices::PadConnected.Subscribe([this](const Engine::Pad&) { CountPads(); }));
  _subscriptions.push_back(Devices::PadDisconnected.Subscribe([this] { CountPads(); }));
  _subscriptions.push_back(Devices::PadDisconnecting.Subscribe([this](const Engine::Pad& pad) {
    const Engine::Pad* used = Devices::lastUsed() == ControllerKind::Pad ? Devices::lastPad() : nullptr;
    if (used && used->family == pad.family && used->name == pad.name)
      _inputWorld.Publish(InputSourceDisconnectedMessage{});
  }));
  for (const int id : {Ids::LookHorizontal, Ids::LookVertical})
    _subscriptions.push_back(Controls::Get().Moved(id).Subscribe([this] { LetKeysLead(false); }));
  for (const auto& zone : {Extensions::navigationZone1, Extensions::navigationZone2, Extensions::navigationZone3})
    for (const int id : zone)
      _subscriptions.push_back(Controls::Get().Pressed(id).Subscribe([this] { LetKeysLead(true); }));
  CountPads();
  Refresh();
}

void InputDeviceSystem::LetKeysLead(bool onScreen) {
  const bool isPlaying = WorldManager::GetWorld(Worlds::GAME) && !_inputWorld.Get<GameTime>().isPaused;
  if (_keysLead || isPlaying == onScreen || Devices::lastUsed() != ControllerKind::Keyboard) return;
  _keysLead = true;
  Refresh();
}

void InputDeviceSystem::CountPads() {
  _inputWorld.Get<InputSourceComponent>().hasConnectedJoysticks = !Devices::pads().empty();
}

void InputDeviceSystem::Refresh() {
  const ControllerKind used = Devices::lastUsed();
  if (used != ControllerKind::Keyboard) _keysLead = used != ControllerKind::Mouse;
  Device device = used == ControllerKind::Touch ? Device::Touch : Device::KeyboardMouse;
  if (used == ControllerKind::Pad) {
    const Engine::Pad* pad = Devices::lastPad();
    if (!pad) return;  // it has gone, and nothing else is used yet
    device = deviceOf(pad->family);
  }
  const bool hasPointer = device == Device::Touch || (device == Device::KeyboardMouse && !_keysLead);
  auto& source = _inputWorld.Get<InputSourceComponent>();
  if (source.device == device && source.hasPointer == hasPointer) return;
  source.device = device;
  source.hasPointer = hasPointer;
  if (!hasPointer) Devices::restPointers();
  _inputWorld.Publish(InputSourceChangedMessage{device, hasPointer});
}

// --- Cursor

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
