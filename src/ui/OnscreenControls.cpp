#include "ui/OnscreenControls.h"

#include "data/Persistence.h"
#include "worlds/WorldManager.h"

namespace UI {

using namespace Data::Messages;
using Managers::WorldManager;

void OnscreenControls::Start() {
  const Engine::Rect& region = _moveTouchJoystick->GetComponent<Engine::Rect>();
  _moveDefaultAnchorMax = region.GetAnchorMax();
  _moveDefaultOffsetMax = region.GetUpperOffset();
  Norvec::World& input = *WorldManager::GetWorld(Global::Worlds::INPUT);
  Keep(input.Subscribe<AwaitWalkMessage>([this](auto&) { _isAwaited = true; }));
  Keep(input.Subscribe<PauseMessage>([this](auto&) { SetActive(std::exchange(_isAwaited, false)); }));
  Keep(input.Subscribe<ResumeMessage>([this](auto&) { SetActive(true); }));
  _gameSub = WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) { WatchGame(game); });
}

void OnscreenControls::WatchGame(Norvec::World* game) {
  _autoAimSub.Dispose();
  if (!game) return;
  _autoAimSub = game->Subscribe<AutoAimMessage>([this](const auto& message) { ShowLook(!message.enabled); });
  ShowLook(!game->Get<Data::Components::AutoAim>().enabled);
}

void OnscreenControls::SetActive(bool isActive) {
  _isActive = isActive;
  _moveTouchJoystick->GetObject().SetActive(isActive);
  _lookTouchJoystick->GetObject().SetActive(isActive && _hasLook);
}

void OnscreenControls::ShowLook(bool isShown) {
  _hasLook = isShown;
  SetActive(_isActive);
  Engine::Rect& region = _moveTouchJoystick->GetComponent<Engine::Rect>();
  region.SetAnchorMax(isShown ? _moveDefaultAnchorMax : glm::vec2(1));
  region.SetUpperOffset(isShown ? _moveDefaultOffsetMax
                                : glm::vec2(-region.GetLowerOffset().x, region.GetUpperOffset().y));
}

}  // namespace UI
