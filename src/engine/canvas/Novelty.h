#pragma once
// A press means what the player saw. What has just come into sight, or has just come to mean something else, is new to
// him, and a press that begins meanwhile is nobody's: it counts as handled, but shows nowhere and clicks nothing.
//
// Controls are new by themselves when they appear, and when they can be used or no longer; all of a screen is when it
// comes into sight. Whoever changes in another way what the next press does calls `Renew`:
//
//   _buyButton->Renew();  // it now buys the next card

#include "engine/loop/Clock.h"

namespace Engine {

class Novelty {
 public:
  static constexpr double SECONDS = 0.2;  // a double press is over by then, and who hurries isn't held up

  void Renew(double seconds = SECONDS) { _end = Clock::unscaledTime() + seconds; }  // 0: he knows it
  bool IsNew() const { return Clock::unscaledTime() < _end; }

 private:
  double _end = 0;  // on the unscaled clock
};

}  // namespace Engine
