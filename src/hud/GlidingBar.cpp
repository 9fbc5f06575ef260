#include "hud/GlidingBar.h"

#include "engine/loop/Clock.h"
#include "engine/scene/Needs.h"

namespace Hud {

static const Engine::Needs::Of<GlidingBar> needsOfGlidingBar([](const Engine::Needs& needs) {
  needs.Beside<Engine::Image>();
});

void GlidingBar::Set(float part) {
  _end = std::clamp(part, 0.f, 1.f);
  _image->fillAmount = _end;
  SetEnabled(false);
}

void GlidingBar::MoveTo(float part) {
  _end = std::clamp(part, 0.f, 1.f);
  if (_end != _image->fillAmount) SetEnabled(true);
}

void GlidingBar::Update() {
  constexpr float NEAR = 0.004f;
  const float left = _end - _image->fillAmount;
  if (std::abs(left) < NEAR) return Set(_end);
  _image->fillAmount += left * std::min(1.f, _speed * Engine::Clock::unscaledDeltaTime());
}

}  // namespace Hud
