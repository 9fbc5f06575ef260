#include "hud/LevelLight.h"

#include "assets/EntityFacade.h"
#include "data/Messages.h"
#include "engine/loop/Clock.h"
#include "worlds/WorldManager.h"

namespace Hud {

using namespace Data::Components;
using Data::Entity;

void LevelLight::Start() {
  _dusk->alpha = 0;
  Keep(Managers::WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) { OnNewRun(game); }));
}

void LevelLight::OnNewRun(Norvec::World* game) {
  _levelled.Dispose();
  _left = 0;
  if (!game) return;
  _levelled = game->Subscribe<Data::Messages::NewLevelMessage>([this, game](const auto& message) {
    const Entity ring = DataAccess::EntityFacade::GetEffect(*game, "new level");
    ring.Set(Source{message.owner});
    ring.SetSameAs<Position>(message.owner);
    _left = _time;
  });
}

void LevelLight::Update() {
  if (_left <= 0 && _dusk->alpha == 0) return;
  _left -= Engine::Clock::deltaTime();
  const float part = std::max(_left, 0.f) / _time;
  _dusk->alpha = _depth * std::min(part, 8 * (1 - part));  // dark at once, and slowly light again
}

}  // namespace Hud
