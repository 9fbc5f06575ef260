#pragma once
// Whoever sits on the keys, shakes the pad and drags the window about. Every few seconds they let go of everything, and
// then nothing may stay pressed or walk by itself, and what keys press next bears the only mark, which fingers don't
// see. And they want back: from wherever they have got to, a few presses of Escape, Cancel and Interact must lead to
// the main menu or into a run that goes on. What they find out that must not be, they report. Once back, they sometimes
// come upon something that they would hardly get to by themselves.

#include <functional>
#include <map>
#include <optional>
#include <string>

#include <glm/vec2.hpp>

#include "engine/Event.h"
#include "engine/device/Key.h"

namespace App {

class WildHands {
 public:
  using Report = std::function<void(const std::string& mistake)>;

  WildHands(float seconds, Report onMistake, std::function<void()> surprise);

 private:
  void Act();
  void ActOnce();
  void Hold(Engine::Key key);
  void LetGo();
  void CalmDown();
  void ExpectRest() const;
  void SeekWayBack();
  void WatchTime();
  void Tell() const;

  const Report _onMistake;
  const std::function<void()> _surprise;
  const double _end;
  double _nextCalm;
  std::vector<std::pair<Engine::Key, int>> _held;  // and for how many more frames
  std::optional<int> _calm;                        // frames since they have let go; none: they are wild
  double _standsStillFor = 0;                      // seconds without a screen that says why
  std::string _lostOn;                             // where the way back began
  std::map<std::string_view, double> _visited;     // screens, and the seconds there
  Engine::Subscription _frames;
};

}  // namespace App
