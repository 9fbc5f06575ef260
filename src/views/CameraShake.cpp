#include "views/CameraShake.h"

#include "data/Persistence.h"
#include "engine/loop/Clock.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {

using namespace Data::Messages;
using Global::Worlds::GAME, Global::Worlds::INPUT, Global::Worlds::ROOT;
using Managers::WorldManager;

void CameraShake::Start() {
  if (!_virtualCamera) _virtualCamera = TryGetComponent<Engine::VirtualCamera>();
  Norvec::World &root = *WorldManager::GetWorld(ROOT), &input = *WorldManager::GetWorld(INPUT);
  _isAllowed = root.Get<Data::Components::Persistence::Settings>().CameraShake;
  _subscriptions.push_back(root.Subscribe<SetCameraShakeMessage>([this](const SetCameraShakeMessage& message) {
    _isAllowed = message.enabled;
    Clear();
  }));
  const auto setPaused = [this](bool isPaused) {
    _isPaused = isPaused;
    ShowFirst();
  };
  _subscriptions.push_back(input.Subscribe<PauseMessage>([=](const PauseMessage&) { setPaused(true); }));
  _subscriptions.push_back(input.Subscribe<ResumeMessage>([=](const ResumeMessage&) { setPaused(false); }));
  _subscriptions.push_back(WorldManager::SubscribeWorld(GAME, [this](Norvec::World* game) {
    _wishes.Dispose();
    Clear();
    if (game) _wishes = game->Subscribe<Wish>([this](const Wish& wish) { Add(wish); });
  }));
}

void CameraShake::Update() {
  if (_isPaused || _shakes.empty()) return;
  _shakes.front().left -= Engine::Clock::deltaTime();
  if (_shakes.front().left > 0) return;
  _shakes.erase(_shakes.begin());
  ShowFirst();
}

void CameraShake::Add(const Wish& wish) {
  if (!_isAllowed) return;
  float before = 0;  // seconds until its turn
  auto place = _shakes.begin();
  for (; place != _shakes.end(); ++place) {
    const auto& [other, left] = *place;
    if ((wish.amplitude <= other.amplitude && wish.time <= left) || before >= wish.time) return;
    if (wish.amplitude >= other.amplitude) break;
    before += left;
  }
  place = _shakes.insert(place, {wish, wish.time - before});
  before = wish.time;
  for (++place; place != _shakes.end(); ++place) {
    place->left = place->wish.time - before;
    before += std::max(place->left, 0.f);
  }
  std::erase_if(_shakes, [](const Shake& shake) { return shake.left <= 0; });
  ShowFirst();
}

void CameraShake::Clear() {
  _shakes.clear();
  ShowFirst();
}

void CameraShake::ShowFirst() {
  const Wish shown = _isPaused || _shakes.empty() ? Wish{} : _shakes.front().wish;
  _virtualCamera->amplitudeGain = shown.amplitude;
  _virtualCamera->frequencyGain = shown.frequency;
}

}  // namespace ScenoComponents
