#include "hud/BossIconBlock.h"

#include "data/Messages.h"
#include "engine/canvas/Layout.h"
#include "session/SessionEnd.h"
#include "worlds/WorldManager.h"

namespace Hud {

using Data::Components::WinState;
using Data::Messages::GameSessionEndingMessage;
using Engine::Rect;
using Engine::Tween;
using Managers::WorldManager;

void BossIconBlock::Start() {
  Keep(WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) { OnNewRun(game); }));
}

void BossIconBlock::OnNewRun(Norvec::World* game) {
  _won.Dispose();
  _end.Stop();
  Revert();
  _game = game;
  if (!game) return;
  game->Set(Systems::ShowsVictory{});
  // A run that was saved during the show is won once more when it is restored, and the show begins anew.
  _won = game->SubscribeWorldComponentChanged<WinState>([this](auto&, const auto&, const WinState& state) {
    if (state.won) Begin();
  });
}

// The end comes by a clock of its own, whatever becomes of the show.
void BossIconBlock::Begin() {
  if (_end.IsRunning()) return;
  const float seconds = _skullTransitTime + _blockCollapseDelay + _blockCollapseTime + _finishDelayTime;
  const auto end = [this] { _game->Publish(GameSessionEndingMessage{Global::CloseSessionFlags::UIReady}); };
  _end = Engine::Routine::CallAfter(this, seconds, end, Engine::Segment::FixedStep);
  Show();
}

void BossIconBlock::Show() {
  Revert();
  _name->SetVar("bossName", _name->GetComponent<Engine::Text>().GetText());
  _name->Set("Boss.Defeated");
  Engine::Layout::settle();  // the longer text has moved the others
  for (const auto& rect : {_avatar, _skull, _coins, _tokens}) _homes.emplace_back(rect, rect->GetAnchoredPosition());
  const glm::vec3 centre = _avatar->GetTransform().GetPosition();
  const glm::vec3 way = centre - _skull->GetTransform().GetPosition();
  _show = Tween::Sequence(this)
              .Append(Slide(*_avatar, centre + way, _skullTransitTime))
              .Join(Slide(*_skull, centre, _skullTransitTime))
              .AppendCallback([this] { _burst->Play("boss-timer"); })
              .AppendInterval(_blockCollapseDelay)
              .Append(Slide(*_coins, centre, _blockCollapseTime, 0))
              .Join(Slide(*_tokens, centre, _blockCollapseTime, 0))
              .Join(Tween::Value<float>(this, 1, 0, _blockCollapseTime, [this](float a) { _nameBlock->alpha = a; }));
}

Tween BossIconBlock::Slide(Rect& thing, glm::vec3 to, float seconds, float size) {
  Engine::Transform& transform = thing.GetTransform();
  const glm::vec3 from = transform.GetPosition();
  return Tween::Value<float>(&thing, 0, 1, seconds,
                             [&transform, from, to, size](float part) {
                               transform.SetPosition(glm::mix(from, to, part));
                               transform.SetLocalScale(glm::vec3(std::lerp(1.f, size, part)));
                             })
      .SetEase(Engine::Ease::InSine);
}

void BossIconBlock::Revert() {
  _show.Kill();
  for (const auto& [rect, place] : _homes) {
    rect->SetAnchoredPosition(place);
    rect->GetTransform().SetLocalScale(glm::vec3(1));
  }
  _homes.clear();
  _nameBlock->alpha = 1;
}

}  // namespace Hud
