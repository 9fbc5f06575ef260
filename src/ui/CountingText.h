#pragma once
// A number that counts up or down to its new value, and hops when it changes.

#include "engine/canvas/Text.h"
#include "engine/loop/Tween.h"

namespace UI {

class CountingText final : public Engine::Component {
 public:
  void Set(int value);  // at once
  void CountTo(int value);

 private:
  void Show(int value);

  int _shown = 0, _value = 0;
  Engine::Tween _counting;
  EDITOR(CountingText, Component)
};

}  // namespace UI
