#pragma once
// Celebrates that the level is won: a skull takes the place of the boss, and what the run has brought flies there. A
// won run waits for this to end, so it announces itself to each run and always tells when it is over.

#include "data/CoreComponents.h"
#include "ecs/World.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/loop/Routine.h"
#include "engine/loop/Tween.h"
#include "ui/ImageClips.h"
#include "ui/kit/LocalizedText.h"

namespace Hud {

using Engine::Ref;

class BossIconBlock final : public Engine::Component {
 public:
  void Start() override;

 private:
  void OnNewRun(Norvec::World* game);
  void Begin();
  void Show();
  void Revert();
  Engine::Tween Slide(Engine::Rect& thing, glm::vec3 to, float seconds, float size = 1);  // it has then

  Ref<Engine::Rect> _avatar, _skull;  // side by side; the other one is out of sight
  Ref<Engine::Rect> _coins, _tokens;  // fly to the skull
  Ref<UI::ImageClips> _burst;
  Ref<UI::LocalizedText> _name;
  Ref<Engine::CanvasGroup> _nameBlock;
  // Seconds of the game.
  float _skullTransitTime = 0.25f, _blockCollapseDelay = 1, _blockCollapseTime = 0.3f, _finishDelayTime = 0.3f;

  Norvec::World* _game = nullptr;
  Norvec::Subscription _won;
  Engine::RoutineHandle _end;
  Engine::Tween _show;
  std::vector<std::pair<Ref<Engine::Rect>, glm::vec2>> _homes;  // of what has moved

  EDITOR(BossIconBlock, Component, _avatar, _skull, _coins, _tokens, _burst, _name, _nameBlock, _skullTransitTime,
         _blockCollapseDelay, _blockCollapseTime, _finishDelayTime)
};

}  // namespace Hud
