#include "hud/Counters.h"

#include "data/Messages.h"
#include "data/Persistence.h"
#include "data/Shop.h"
#include "worlds/WorldManager.h"

namespace Hud {

using namespace Data::Components;
using Managers::WorldManager;
using Norvec::World;
namespace Worlds = Global::Worlds;

void PlayerExperience::Start() {
  Keep(WorldManager::SubscribeWorld(Worlds::GAME, [this](World* game) {
    _players = game ? game->GetEntities().With<PlayerComponent, ExperienceReceiver>().AsSet() : nullptr;
    _level = 0;
  }));
}

void PlayerExperience::Update() {
  if (!_players || _players->Count() == 0) return;
  const Data::Entity player = _players->GetEntities()[0];
  const int level = player.Get<PlayerComponent>().level;
  const float percent = player.Get<ExperienceReceiver>().percent;
  if (level == _level && percent == _percent) return;
  _percent = percent;
  if (const int before = std::exchange(_level, level); before != level) {
    _bar->Set(before > 0 ? 0 : percent);
    before > 0 ? _txt->CountTo(level) : _txt->Set(level);
  }
  _bar->MoveTo(percent);
}

void ARunCounter::Start() {
  Keep(WorldManager::SubscribeWorld(Worlds::GAME, [this](World* game) {
    _game = game;
    if (game) _txt->Set(Read(*game));
  }));
}

// What changed while nobody saw it isn't counted.
void ARunCounter::OnEnable() {
  if (_game) _txt->Set(Read(*_game));
}

void ARunCounter::Update() {
  if (_game) _txt->CountTo(Read(*_game));
}

int GameCoins::Read(const World& game) const { return game.Get<GameStatistics>().coins; }
int PlayerTokens::Read(const World& game) const { return game.Get<Data::Components::Shopping::Shop>().points; }
int ExpCounter::Read(const World& game) const { return static_cast<int>(game.Get<GameStatistics>().xp); }

void ExpCounter::Start() {
  ARunCounter::Start();
  World& root = *WorldManager::GetWorld(Worlds::ROOT);
  Keep(root.Subscribe<Data::Messages::ShowXPCounterMessage>(
      [this](const auto& message) { GetObject().SetActive(message.show); }));
  GetObject().SetActive(root.Get<Settings>().XPCounter);
}

}  // namespace Hud
