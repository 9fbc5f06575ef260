#include "input/devices/Cursor.h"

#include "engine/device/Screen.h"
#include "worlds/WorldManager.h"

namespace InputRouting {

using namespace Data::Messages;
using Global::Input::Device;
using Managers::WorldManager;

void Cursor::Start() {
  Norvec::World& input = *WorldManager::GetWorld(Worlds::INPUT);
  _subs.push_back(input.Subscribe<PauseMessage>([this](auto&) { SetPaused(true); }));
  _subs.push_back(input.Subscribe<ResumeMessage>([this](auto&) { SetPaused(false); }));
  _subs.push_back(input.Subscribe<InputSourceChangedMessage>([this](auto&) { Refresh(); }));
  _subs.push_back(WorldManager::SubscribeWorld(Worlds::GAME, [this](Norvec::World* game) {
    _default = game ? CursorType::Crosshair : CursorType::Default;
    SetCursorType(_default);
  }));
  SetCursorType(_default);
  Refresh();
}

void Cursor::OnDestroy() {
  _subs.clear();
  Engine::Screen::showCursor(true);
}

void Cursor::SetPaused(bool isPaused) {
  _gameIsPaused = isPaused;
  _default = isPaused ? CursorType::Default : CursorType::Crosshair;
  SetCursorType(_default);
  Refresh();
}

void Cursor::SetCursorType(CursorType type) {
  if (_default == CursorType::Crosshair) type = CursorType::Crosshair;
  const auto sprite = _sprites.find(type);
  if (type == _cursorType || sprite == _sprites.end()) return;
  _img->SetSprite(sprite->second);
  _rt->SetPivot(sprite->second->pivot / glm::vec2(sprite->second->size));
  const CursorType before = std::exchange(_cursorType, type);
  if (Norvec::World* input = WorldManager::GetWorld(Worlds::INPUT))
    input->Publish(CursorTypeChangedMessage{static_cast<ICursor*>(this), before});
}

void Cursor::SetPosition(glm::vec3 position) {
  GetTransform().SetLocalPosition(position);
  const Norvec::World* input = WorldManager::GetWorld(Worlds::INPUT);
  const bool isAway =
      input && std::abs(position.x) > static_cast<float>(input->Get<Components::Window>().pixelWidth) / 2;
  if (isAway == _isAway) return;
  _isAway = isAway;
  Refresh();
}

void Cursor::Refresh() {
  const Norvec::World* input = WorldManager::GetWorld(Worlds::INPUT);
  const auto source = input ? input->Get<Components::InputSourceComponent>() : Components::InputSourceComponent();
  const bool hasMouse = source.device == Device::KeyboardMouse && source.hasPointer;
  const bool isShown = !_gameIsPaused || hasMouse;
  _img->colour.a = isShown ? 1 : 0;
  Engine::Screen::showCursor(hasMouse && (!isShown || _isAway));
}

}  // namespace InputRouting
