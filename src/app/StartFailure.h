#pragma once
// What the player sees when the game cannot read its files: which one is wrong, and two ways on.

#include "engine/canvas/Text.h"

namespace App {

class StartFailure final : public Engine::Component {
 public:
  void Show(std::string_view mistake);
  Engine::Event<> Retried;

  void Retry();
  void Leave();
  void Update() override;  // for those without a pointer

 private:
  Engine::Ref<Engine::Text> _text;

  EDITOR(StartFailure, Component, _text)
  BINDABLE(StartFailure, Component, Retry, Leave)
};

}  // namespace App
