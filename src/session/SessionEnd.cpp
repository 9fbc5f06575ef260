#include "session/SessionEnd.h"

#include "data/Spawning.h"
#include "data/Visuals.h"
#include "database/Tables.h"
#include "session/PlayerExplosion.h"

namespace Systems {

using namespace Data::Messages;

// What has to be beaten: bosses, and the waves that still bring some.
static EntityQueryBuilder winConditions(World& world) {
  return world.GetEntities().With<WinCondition>().Without<Disabled, Disposing>();
}

bool isWon(World& world) {
  const auto* type = world.TryGet<LevelType>();
  return type && *type != LevelType::Survival && winConditions(world).Without<Dying>().SharedSet().Count() == 0;
}

static EntitySet& dyingPlayers(World& world) { return world.GetEntities().With<PlayerComponent, Dying>().SharedSet(); }

bool isDecided(World& world) { return isWon(world) || dyingPlayers(world).Count() > 0; }

void conclude(World& world) {
  if (world.Get<LevelType>() != LevelType::Survival) {
    auto& state = world.Get<WinState>();
    if (isWon(world)) state.won.Set(true);
    if (dyingPlayers(world).Count() > 0) state.lost.Set(true);
    world.NotifyChanged<WinState>();
  }
  world.Publish(GameSessionEndingMessage{CloseSessionFlags::Done});
}

EntitySet& lastBosses(World& world) {
  return world.GetEntities().With<WinCondition, UnitClass, Health>().Without<Disposing>().SharedSet();
}

// Who has fallen is no longer in the world, but the waves know how many have come.
float healthOfLastBosses(World& world) {
  const auto healthOf = [](RowId unit) { return Database::Unit::Require(unit).health().Get(); };
  float left = 0, whole = 0, fallen = 0;
  const auto& waves = world.GetEntities().With<WinCondition, RuleSet, RuleSetState>().Without<Disposing>().SharedSet();
  for (const Entity wave : waves.GetEntities())
    fallen += static_cast<float>(wave.Get<RuleSetState>().spawned) * healthOf(wave.Get<RuleSet>().units.front());
  for (const Entity boss : lastBosses(world).GetEntities()) {
    const Health& health = boss.Get<Health>();
    left += health.current;
    whole += health.max;
    fallen -= healthOf(boss.Get<RowId>());
  }
  return whole > 0 ? left / (whole + std::max(fallen, 0.f)) : 0;
}

VictorySystem::VictorySystem(World& world)
    : _world(world),
      _winConditions(winConditions(world).SharedSet()),
      _gone(world.GetEntities().With<UnitClass, Dying>().WhenAdded<Disposing>().AsSet()) {}

void VictorySystem::Run(float) {
  const bool hasNews = !_isWon || _gone->Count() > 0;
  _gone->Complete();
  if (!IsEnabled() || !hasNews || _winConditions.Count() > 0) return;
  _isWon = true;
  _world.Get<WinState>().won.Set(true);
  _world.NotifyChanged<WinState>();
  _world.Publish(GameSessionEndingMessage{CloseSessionFlags::BossDied});
}

SessionEndedSystem::SessionEndedSystem(World& world) : _world(world), _dying(dyingPlayers(world)) {}

void SessionEndedSystem::Run(float) {
  if (!IsEnabled() || _isOver) return;
  if (std::ranges::none_of(_dying.GetEntities(), [](Entity player) { return player.Has<Disposing>(); })) return;
  _isOver = true;
  conclude(_world);
}

LossExplosionSystem::LossExplosionSystem(World& world)
    : AEntitySetSystem(world),
      _ending([](const std::string& event, const auto&, auto& next) {
        if (event == "blob-collect-1") next = {};  // a dead creature stays in pieces
      }),
      _exploded(world.Subscribe<TriggeredMessage>([this](const TriggeredMessage& message) {
        const Entity player = message.interactor;
        if (player.IsEnabled<PlayerComponent>() && player.IsEnabled<Dying>()) HearEnding(player);
      })) {
  const auto exploded = world.GetEntities().With<PlayerComponent, Dying, Interacted>().AsSet();  // before the save
  for (const Entity player : exploded->GetEntities()) HearEnding(player);
}

void LossExplosionSystem::HearEnding(Entity player) {
  if (player.Has<SimpleAnimation>())
    player.Get<SimpleAnimation>().eventReceiver = static_cast<IAnimationEventReceiver*>(&_ending);
}

void LossExplosionSystem::Update(float, Entity player) {
  player.Disable<DropCollector>();
  startLastExplosion(player);
}

}  // namespace Systems
