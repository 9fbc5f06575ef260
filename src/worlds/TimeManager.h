#pragma once
// Lets the game stand still while a screen or the developers' console is open. No counting: one Unpause ends any number
// of Pauses.

#include "engine/loop/Clock.h"

namespace Managers {

class TimeManager {
 public:
  void Pause() const { Set(_isPaused, true); }
  void Unpause() const { Set(_isPaused, false); }
  // The console lies over everything, and screens may come and go below it.
  void Hold(bool isHeld) const { Set(_isHeld, isHeld); }
  static uint64_t ElapsedMilliseconds() { return Engine::Clock::elapsedMilliseconds(); }

 private:
  static void Set(bool& reason, bool isGiven) {
    reason = isGiven;
    Engine::Clock::setTimeScale(_isPaused || _isHeld ? 0 : 1);
  }

  static inline bool _isPaused = false, _isHeld = false;
};

}  // namespace Managers
