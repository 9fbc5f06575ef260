#include "hud/LevelStateEffects.h"

#include "combat/knocks/Explosion.h"
#include "core/Localization.h"
#include "core/TextUtils.h"
#include "data/Interactions.h"
#include "data/Messages.h"
#include "database/Levels.h"
#include "session/SessionEnd.h"
#include "ui/Sounds.h"
#include "worlds/WorldManager.h"

namespace Hud {

using namespace Data::Components;
using namespace Data::Messages;
using Engine::CanvasGroup;
using Engine::Tween;
using Managers::WorldManager;

void LevelStateEffects::Start() {
  for (const auto& card : {_bg, _startLevelBlock, _bossBlock, _endLevelBlock}) card->GetObject().SetActive(false);
  Norvec::World& input = *WorldManager::GetWorld(Global::Worlds::INPUT);
  Keep(input.Subscribe<PauseMessage>([this](auto&) {
    _isUnread |= _seq.IsActive();  // a lesson may stop the game, and then the menu, before it goes on
    _seq.Complete();
  }));
  Keep(input.Subscribe<ResumeMessage>([this](auto&) {
    if (std::exchange(_isUnread, false)) Play(*_played, 0, _veil.Get());
  }));
  Keep(WorldManager::GetWorld(Global::Worlds::ROOT)->Subscribe<SetLanguage>([this](auto&) {
    if (!_level.empty()) ShowAction();  // it names the boss
  }));
  Keep(WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) { OnNewRun(game); }));
}

void LevelStateEffects::OnNewRun(Norvec::World* game) {
  for (auto* heard : {&_sessionEnded, &_blasted, &_bossCame}) heard->Dispose();
  _verdict.Stop();
  _dying.reset();
  _seq.Complete();
  _isUnread = _isLost = false;
  if (!game) return;
  _level = game->Get<LevelInfo>().levelName;
  if (Database::IsLast(_level)) return;

  _dying = game->GetEntities().With<PlayerComponent, Dying>().AsSet();
  _blasted = game->Subscribe<TriggeredMessage>([this](const TriggeredMessage& message) {
    if (_dying->Contains(message.interactor)) AwaitLastBlast();
  });
  _sessionEnded = game->Subscribe<GameSessionEndingMessage>([this, game](auto&) {
    if (game->Get<WinState>().won) ShowEnd(true);
  });
  _startBlockLevelText->Set("Maps.Name." + _level);
  ShowAction();
  auto& bosses = Systems::lastBosses(*game);
  if (bosses.Count() > 0) {  // when the run was saved
    ShowBoss();
  } else {
    _bossCame = bosses.EntityAdded.Subscribe([this](Data::Entity) {
      _bossCame.Dispose();  // only the first one is announced
      ShowBoss();
      ::UI::playSound("boss-comes");
    });
    if (!Systems::isDecided(*game)) Play(*_startLevelBlock, _startEffectDelay);
  }
  for (const Data::Entity player : _dying->GetEntities())  // when the run was saved
    if (player.Has<Interacted>()) AwaitLastBlast();
}

// A level's own call, or the one that all of its kind share.
void LevelStateEffects::ShowAction() {
  const bool isEndless = Database::IsEndless(Database::Level::Require(_level));
  const std::string prefix = "HUD.LevelEffects.Action.", own = prefix + _level;
  const bool hasOwn = WorldManager::Get<Core::ILocalizationProvider>(Global::Worlds::ROOT).TryGet(own);
  _startBlockActionText->SetVar("bossName", Core::TextUtils::HandleKey(GetBossKey()));
  _startBlockActionText->Set(hasOwn ? own : prefix + (isEndless ? "Endless" : "Boss"));
}

std::string LevelStateEffects::GetBossKey() const {
  return Database::GetBossName(Database::Level::Require(_level)).value_or("Boss.Name");
}

void LevelStateEffects::ShowBoss() {
  _bossBlockNameText->Set(GetBossKey());
  Play(*_bossBlock, 0);
}

// The creature may still take the boss along.
void LevelStateEffects::AwaitLastBlast() {
  const auto tell = [this] { ShowEnd(Systems::isWon(_dying->GetWorld())); };
  _verdict = Engine::Routine::CallAfter(this, Systems::EXPLOSION_TIME, tell, Engine::Segment::FixedStep);
}

// A helper may still bring down the last boss while the creature lies in pieces.
void LevelStateEffects::Update() {
  if (_isLost && Systems::isWon(_dying->GetWorld())) ShowEnd(true);
}

void LevelStateEffects::ShowEnd(bool isWon) {
  for (auto* heard : {&_sessionEnded, &_blasted}) heard->Dispose();  // a run ends once
  _verdict.Stop();
  _endBlockLevelText->Set("Maps.Name." + _level);
  _endBlockWinText->SetActive(isWon);
  _endBlockLoseText->SetActive(!isWon);
  const bool isDark = std::exchange(_isLost, !isWon) || !isWon;  // it stays so when a loss turns into a victory
  Play(*_endLevelBlock, isDark ? 0 : _endEffectWinDelay, isDark ? _bg.Get() : nullptr);
  if (isWon) ::UI::playSound("victory");
}

void LevelStateEffects::Play(CanvasGroup& card, float delay, CanvasGroup* veil) {
  const float shown = _seq.IsActive() && _played == &card ? card.alpha : 0;  // it may only say something else now
  _seq.Complete();
  _played = &card;
  _veil = veil;
  const auto show = [this](float alpha) {
    for (const auto& part : {_played, _veil}) {
      if (!part) continue;
      part->alpha = alpha;
      part->GetObject().SetActive(alpha > 0);
    }
  };
  show(shown);
  _seq = Tween::Sequence(this)
             .AppendInterval(delay)
             .Append(Tween::Value<float>(this, shown, 1, _fadeInDuration, show))
             .AppendInterval(_showDuration)
             .Append(Tween::Value<float>(this, 1, 0, _fadeOutDuration, show));
}

}  // namespace Hud
