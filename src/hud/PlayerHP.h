#pragma once
// The health of the player's creature: a number and a bar. What it has just lost or won stands out for a moment; the
// bar pulses while little is left, and shines while a shield keeps all harm off. The edge of the screen reddens with
// each loss, since nobody in a fight looks at bars.

#include "data/CoreComponents.h"
#include "ecs/EntityContainers.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "hud/GlidingBar.h"
#include "ui/ImageClips.h"

namespace Hud {

using Engine::OptionalRef;
using Engine::Ref;

class PlayerHP final : public Engine::Component {
 public:
  void Start() override;
  void Update() override;

 private:
  struct State {
    float current = 0, max = 0;
    bool isShielded = false;
    bool isInDanger = false;  // little is left, and the run can still be lost
    float Part() const { return max > 0 ? std::clamp(current / max, 0.f, 1.f) : 0; }
    bool operator==(const State&) const = default;
  };

  void OnNewRun(Norvec::World* game);
  void Show(const State& now);
  void ShowChange(const State& before, const State& now);
  void ShowMood(const State& now);
  void ShowPain();

  Ref<Engine::Text> _txt;
  Ref<GlidingBar> _bar, _trail;  // the second one lies below and shows the difference
  Ref<UI::ImageClips> _flash, _glow, _leftShield, _rightShield;
  OptionalRef<Engine::CanvasGroup> _edge;  // of the screen, which whoever places the bar names
  float _lowHpThreshold = 0.3f;
  const Engine::Sprite *_baseFillerSprite = nullptr, *_shieldFillerSprite = nullptr;
  glm::vec4 _lostColour{1}, _wonColour{1};

  std::unique_ptr<Norvec::EntitySet> _players, _shields;
  std::optional<State> _shown;  // none: a new run, whose first state is no change
  float _pain = 0;              // from 0 to 1

  EDITOR(PlayerHP, Component, _txt, _bar, _trail, _flash, _glow, _leftShield, _rightShield, _edge, _lowHpThreshold,
         _baseFillerSprite, _shieldFillerSprite, _lostColour, _wonColour)
};

}  // namespace Hud
