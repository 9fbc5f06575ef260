#include "hud/LevelStateEffects.h"

#include "combat/damage/VakarDeathSystem.h"
#include "core/Localization.h"
#include "core/TextUtils.h"
#include "data/Messages.h"
#include "database/Tables.h"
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
    _isStartUnread = _seq.IsActive() && _played == _startLevelBlock;
    _seq.Complete();
  }));
  Keep(input.Subscribe<ResumeMessage>([this](auto&) {
    if (std::exchange(_isStartUnread, false)) Play(*_startLevelBlock, 0);
  }));
  Keep(WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) { OnNewRun(game); }));
}

void LevelStateEffects::OnNewRun(Norvec::World* game) {
  _sessionEnded.Dispose();
  _died.Dispose();
  _bossCame.Dispose();
  _dying.reset();
  _bosses.reset();
  _seq.Complete();
  _isStartUnread = false;
  if (!game) return;
  _level = game->Get<LevelInfo>().levelName;
  if (_level == Systems::VakarDeathSystem::LEVEL) return;

  const bool isEndless = game->Get<Global::LevelType>() == Global::LevelType::Survival;
  _dying = game->GetEntities().With<PlayerComponent, Dying>().AsSet();
  const auto onDeath = [this, game, isEndless](Data::Entity) {
    const bool isBeaten = !game->GetEntities().With<WinCondition>().Without<Disabled, Dying, Disposing>().Any();
    if (isEndless || !isBeaten) ShowEnd(false);  // else it is a victory, which is told in a moment
  };
  _died = _dying->EntityAdded.Subscribe(onDeath);
  _sessionEnded = game->Subscribe<GameSessionEndingMessage>([this, game](auto&) {
    _sessionEnded.Dispose();  // the first one counts
    if (!game->Get<WinState>().won) return;
    ShowEnd(true);
    ::UI::playSound("victory");
  });
  _startBlockLevelText->Set("Maps.Name." + _level);
  ShowAction(isEndless);
  _bosses = game->GetEntities().With<WinCondition, Global::UnitClass, Health>().Without<Disposing>().AsSet();
  if (_bosses->Count() > 0) {  // when the run was saved
    ShowBoss();
  } else {
    _bossCame = _bosses->EntityAdded.Subscribe([this](Data::Entity) {
      _bossCame.Dispose();  // only the first one is announced
      ShowBoss();
      ::UI::playSound("boss-comes");
    });
    Play(*_startLevelBlock, _startEffectDelay);
  }
  for (const Data::Entity player : _dying->GetEntities()) onDeath(player);  // when the run was saved
}

// A level's own call, or the one that all of its kind share.
void LevelStateEffects::ShowAction(bool isEndless) {
  const std::string prefix = "HUD.LevelEffects.Action.", own = prefix + _level;
  const bool hasOwn = WorldManager::Get<Core::ILocalizationProvider>(Global::Worlds::ROOT).TryGet(own);
  _startBlockActionText->SetVar("bossName", Core::TextUtils::HandleKey(GetBossKey()));
  _startBlockActionText->Set(hasOwn ? own : prefix + (isEndless ? "Endless" : "Boss"));
}

std::string LevelStateEffects::GetBossKey() const {
  return Database::Level::Require(_level).bossName().value_or("Boss.Name");
}

void LevelStateEffects::ShowBoss() {
  _bossBlockNameText->Set(GetBossKey());
  Play(*_bossBlock, 0);
}

void LevelStateEffects::ShowEnd(bool isWon) {
  _endBlockLevelText->Set("Maps.Name." + _level);
  _endBlockWinText->SetActive(isWon);
  _endBlockLoseText->SetActive(!isWon);
  Play(*_endLevelBlock, isWon ? _endEffectWinDelay : _endEffectLoseDelay, isWon ? nullptr : _bg.Get());
}

void LevelStateEffects::Play(CanvasGroup& card, float delay, CanvasGroup* veil) {
  _seq.Complete();
  _played = &card;
  const auto show = [this, card = Ref(&card), veil = Ref(veil)](float alpha) {
    for (const auto& part : {card, veil}) {
      if (!part) continue;
      part->alpha = alpha;
      part->GetObject().SetActive(alpha > 0);
    }
  };
  _seq = Tween::Sequence(this)
             .AppendInterval(delay)
             .Append(Tween::Value<float>(this, 0, 1, _fadeInDuration, show))
             .AppendInterval(_showDuration)
             .Append(Tween::Value<float>(this, 1, 0, _fadeOutDuration, show));
}

}  // namespace Hud
