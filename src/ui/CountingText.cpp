#include "ui/CountingText.h"

#include "engine/scene/Needs.h"
#include "ui/Hop.h"

namespace UI {

static const Engine::Needs::Of<CountingText> needsOfCountingText([](const Engine::Needs& needs) {
  needs.Beside<Engine::Text>();
});

void CountingText::Show(int value) {
  _shown = value;
  GetComponent<Engine::Text>().SetText(fmt::format("{}", value));
}

void CountingText::Set(int value) {
  _counting.Kill();
  Show(_value = value);
}

void CountingText::CountTo(int value) {
  if (_value == value) return;
  constexpr float SPEED = 12, MOST_SECONDS = 1;  // units a second
  const bool isCounted = std::abs(value - std::exchange(_value, value)) > _atOnce;
  const float seconds = std::min(static_cast<float>(std::abs(value - _shown)) / SPEED, MOST_SECONDS);
  _counting.Kill();
  hop(GetObject());
  if (!isCounted) return Show(value);
  _counting = Engine::Tween::Value<int>(this, _shown, value, seconds, [this](int step) { Show(step); });
  _counting.SetUnscaled().SetEase(Engine::Ease::OutSine);
}

}  // namespace UI
