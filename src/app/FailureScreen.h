#pragma once
// What the player sees when something fails that the game can't mend by itself: what it is, why, and the ways on. The
// game stands still until one is chosen, with the pointer, keys or a pad:
//
//   const FailureScreen::Failure failure{"Failure.RunNotSaved", error.what(), .canGoOn = true};
//   if (co_await _failure->Ask(failure) == WayOn::GoOn) …

#include "core/TextValue.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "engine/loop/Task.h"

namespace App {

enum class WayOn { TryAgain, GoOn };

class FailureScreen final : public Engine::Component {
 public:
  struct Failure {
    std::string what;    // the key of a text
    std::string why;     // as the system says it
    std::string advice;  // another key
    Core::TextVariables variables;
    bool canTryAgain = false, canGoOn = false;  // leaving the program is always possible
  };

  // There is no answer when the player leaves the program. Several failures are shown one after the other. Give the
  // failure a name before you wait: GCC 12 destroys one that is written inside of a co_await twice.
  Engine::Task<WayOn> Ask(Failure failure);
  // Whenever one is shown. Where nobody is there to read it, the program has to end.
  static inline Engine::Event<> Shown;

  void TryAgain() { _answer = WayOn::TryAgain; }
  void GoOn() { _answer = WayOn::GoOn; }
  void Leave();
  void Update() override;

 private:
  void Open(const Failure& failure);
  void Close();
  void Select(size_t place);

  Engine::Ref<Engine::Text> _title, _what, _why, _advice;
  Engine::Ref<Engine::Button> _tryAgain, _goOn, _leave;

  std::vector<Engine::Ref<Engine::Button>> _offered;
  size_t _selected = 0;
  std::optional<WayOn> _answer;
  float _timeScale = 1;  // of the game behind

  EDITOR(FailureScreen, Component, _title, _what, _why, _advice, _tryAgain, _goOn, _leave)
  BINDABLE(FailureScreen, Component, TryAgain, GoOn, Leave)
};

}  // namespace App
