#include "hud/PickupWords.h"

#include "core/TextUtils.h"
#include "data/Drops.h"
#include "data/EntityExtensions.h"
#include "data/Messages.h"
#include "data/MovementContracts.h"
#include "data/Visuals.h"
#include "engine/draw/Camera.h"
#include "engine/loop/Clock.h"
#include "worlds/WorldManager.h"

namespace Hud {

using namespace Data::Components;
using namespace Data::Messages;
using Managers::WorldManager;

namespace {

std::string say(const char* key, int value = 0) {
  const Core::TextVariables number{{"value", value}};
  return Core::TextUtils::HandleKey(key, &number);
}

std::string wordsFor(Data::Entity pickup, Data::Entity collector) {
  const auto rounded = [](float value) { return static_cast<int>(std::nearbyint(value)); };
  if (const auto* heal = pickup.TryGet<Heal>()) {
    const Health& health = collector.Get<Health>();  // before it is healed
    return say("HUD.Pickup.Health", rounded(std::min(heal->value.Get(), health.max - health.current)));
  }
  if (const auto* coins = pickup.TryGet<Coins>()) return say("HUD.Pickup.Coins", rounded(coins->value));
  if (const auto* treasure = pickup.TryGet<Treasure>()) return say("HUD.Pickup.Stars", treasure->money);
  if (pickup.Has<HighSpeed>()) return say("HUD.Pickup.Speed");
  if (pickup.Has<Data::Components::Drops::Shield>()) return say("HUD.Pickup.Shield");
  return {};
}

}  // namespace

void PickupWords::Start() {
  _group->alpha = 0;
  Keep(WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) { OnNewRun(game); }));
}

void PickupWords::OnNewRun(Norvec::World* game) {
  _collecting.Dispose();
  _collected.Dispose();
  _levelled.Dispose();
  _burst.Dispose();
  _pickup = _speaker = {};
  _group->alpha = 0;
  if (!game) return;
  // Skills may change what a pickup is worth until it has been collected: so the words wait for that.
  _collecting = game->Subscribe<DropCollectingMessage>([this](const auto& message) { _pickup = message.eDrop; });
  _collected = game->Subscribe<DropCollectedMessage>([this, game](const DropCollectedMessage& message) {
    const Data::Entity pickup = std::exchange(_pickup, {});
    Say(wordsFor(pickup, message.collector), message.collector, _time);
    if (const auto* explosive = pickup.TryGet<Explosive>()) AwaitBurst(*game, message.collector, explosive->radius);
  });
  _levelled = game->Subscribe<NewLevelMessage>(
      [this](const auto& message) { Say(say("HUD.Pickup.Level", message.newLevel), message.owner, _time); });
}

// Whoever takes a bomb swells first, and then there may be nobody to blow away.
void PickupWords::AwaitBurst(Norvec::World& game, Data::Entity unit, float radius) {
  _burst = game.Subscribe<TriggeredMessage>([this, &game, unit, radius](const TriggeredMessage& message) {
    if (message.interactor != unit) return;
    _burst.Dispose();
    auto& units = WorldManager::Get<Data::IPositionService>(Global::Worlds::ROOT).Filters(game);
    const Data::ILocator& enemies = units.ExceptTargetType(-1);
    if (enemies.TryGetNearestEntity(unit, radius * radius)) Say(say("HUD.Pickup.Explosive"), unit, _time);
  });
}

void PickupWords::Say(const std::string& words, Data::Entity unit, float seconds) {
  if (words.empty()) return;
  _text->SetText(words);
  _speaker = unit;
  _age = 0;
  _duration = seconds;
}

void PickupWords::Update() {
  if (!_speaker) return;
  _age += Engine::Clock::deltaTime();
  const auto* unit = _speaker.IsAlive() ? Data::TryGetSceneObject(_speaker) : nullptr;
  const Engine::Camera* camera = Engine::Camera::GetMain();
  if (!unit || !camera || _age >= _duration) {
    _speaker = {};
    _group->alpha = 0;
    return;
  }
  const float part = _age / _duration;
  const float height = _speaker.Get<UnitAnimationInfo>().height * Global::Const::ZStretch;
  const float rise = _rise * part * Engine::Canvas::RootOf(GetObject())->GetScaleFactor();
  const glm::vec2 head = camera->WorldToScreen(unit->transform.GetPosition() + glm::vec3(0, height, 0));
  GetObject().transform.SetPosition({head + glm::vec2(0, rise), 0});
  _group->alpha = std::min(1.f, 3 * (1 - part));
}

}  // namespace Hud
