#pragma once
// Lets the game stand still while a screen is open. No counting: one Unpause ends any number of Pauses.

#include "engine/loop/Clock.h"

namespace Managers {

struct TimeManager {
  void Pause() const { Engine::Clock::setTimeScale(0); }
  void Unpause() const { Engine::Clock::setTimeScale(1); }
  static uint64_t ElapsedMilliseconds() { return Engine::Clock::elapsedMilliseconds(); }
};

}  // namespace Managers
