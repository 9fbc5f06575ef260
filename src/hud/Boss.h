#pragma once
// The top of the display. Until the level's boss comes it shows who that will be and how long it takes; then his name
// and health, which let him shine through while he stands behind them. Several who decide a level together share all of
// it. An endless level counts how long the player has held out.

#include "data/CoreComponents.h"
#include "ecs/EntityContainers.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/loop/Tween.h"
#include "hud/GlidingBar.h"
#include "ui/kit/LocalizedText.h"

namespace Hud {

using Engine::Ref;

class Boss final : public Engine::Component {
 public:
  void Start() override;
  void Update() override;

 private:
  void OnNewRun(Norvec::World* game);
  void Meet();
  void Lose();
  void ShowTime();
  bool IsBehind(Data::Entity boss) const;
  std::optional<float> GetSeconds() const;  // none: nobody is waited for

  Ref<Engine::CanvasGroup> _all;
  Ref<Engine::Text> _timer;
  Ref<UI::LocalizedText> _name;
  Ref<Engine::SceneObject> _timerBlock, _nameBlock;  // one of them is there
  Ref<Engine::Image> _avatar;
  Ref<Engine::CanvasGroup> _barBlock;
  Ref<GlidingBar> _bar;
  const Engine::Sprite* _survivalModeIcon = nullptr;
  float _barCollapseTime = 0.25f;

  Norvec::World* _game = nullptr;
  std::unique_ptr<Norvec::EntitySet> _waves;  // that bring the bosses
  bool _isSurvival = false, _isFighting = false;
  bool _isNewRun = true;  // which may have been left in the middle of the fight
  int _seconds = -1;      // as they are shown; below 0: they aren't
  Engine::Tween _collapse;

  EDITOR(Boss, Component, _all, _timer, _name, _timerBlock, _nameBlock, _avatar, _barBlock, _bar, _survivalModeIcon,
         _barCollapseTime)
};

}  // namespace Hud
