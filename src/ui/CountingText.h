#pragma once
// A number that counts up or down to its new value, and hops when it changes. Small changes it counts one by one; none
// takes longer than a second.

#include "engine/canvas/Text.h"
#include "engine/loop/Tween.h"

namespace UI {

class CountingText final : public Engine::Component {
 public:
  void Set(int value);  // at once
  void CountTo(int value);

 private:
  void Show(int value);

  int _atOnce = 1;  // changes up to that size aren't counted

  int _shown = 0, _value = 0;
  Engine::Tween _counting;
  EDITOR(CountingText, Component, _atOnce)
};

}  // namespace UI
