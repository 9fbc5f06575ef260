#pragma once
// Cards that come and go by themselves: where a run begins and what to do there, that the boss has come, and how it
// ended. Whatever stops the game takes them away, and they come again afterwards: a newcomer's first lesson begins with
// the run. The last level has scenes of its own instead.

#include "ecs/EntityContainers.h"
#include "engine/canvas/Canvas.h"
#include "engine/loop/Routine.h"
#include "engine/loop/Tween.h"
#include "ui/kit/LocalizedText.h"

namespace Hud {

using Engine::Ref;

class LevelStateEffects final : public Engine::Component {
 public:
  void Start() override;
  void Update() override;

 private:
  void OnNewRun(Norvec::World* game);
  void ShowAction();
  std::string GetBossKey() const;  // of his name
  void ShowBoss();
  void AwaitLastBlast();
  void ShowEnd(bool isWon);
  void Play(Engine::CanvasGroup& card, float delay, Engine::CanvasGroup* veil = nullptr);

  Ref<Engine::CanvasGroup> _bg;  // darkens all, once the player's creature has fallen
  Ref<Engine::CanvasGroup> _startLevelBlock, _bossBlock, _endLevelBlock;
  Ref<UI::LocalizedText> _startBlockLevelText, _startBlockActionText, _bossBlockNameText, _endBlockLevelText;
  Ref<Engine::SceneObject> _endBlockWinText, _endBlockLoseText;
  // Seconds of the game. "Victory!" is there until the results come, which wait for the `BossIconBlock`.
  float _startEffectDelay = 0.2f, _endEffectWinDelay = 0.5f;
  float _fadeInDuration = 0.2f, _showDuration = 1, _fadeOutDuration = 0.2f;

  Engine::Tween _seq;
  Ref<Engine::CanvasGroup> _played, _veil;  // the latest card, and what darkens all below it, if anything does
  bool _isUnread = false, _isLost = false;
  std::string _level;
  std::unique_ptr<Norvec::EntitySet> _dying;
  Norvec::Subscription _bossCame, _blasted, _sessionEnded;
  Engine::RoutineHandle _verdict;

  EDITOR(LevelStateEffects, Component, _bg, _startLevelBlock, _endLevelBlock, _startBlockLevelText,
         _startBlockActionText, _bossBlock, _bossBlockNameText, _endBlockLevelText, _endBlockWinText, _endBlockLoseText,
         _startEffectDelay, _endEffectWinDelay, _fadeInDuration, _showDuration, _fadeOutDuration)
};

}  // namespace Hud
