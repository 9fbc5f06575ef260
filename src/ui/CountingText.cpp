#include "ui/CountingText.h"

#include "ui/Hop.h"

namespace UI {

void CountingText::Show(int value) {
  _shown = value;
  GetComponent<Engine::Text>()->SetText(fmt::format("{}", value));
}

void CountingText::Set(int value) {
  _counting.Kill();
  Show(_value = value);
}

void CountingText::CountTo(int value) {
  if (_value == value) return;
  _value = value;
  constexpr float SECONDS = 0.3f;
  _counting.Kill();
  _counting = Engine::Tween::Value<int>(this, _shown, value, SECONDS, [this](int step) { Show(step); });
  _counting.SetUnscaled().SetEase(Engine::Ease::OutCubic);
  hop(GetObject());
}

}  // namespace UI
