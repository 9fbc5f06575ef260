#pragma once
// Gives the text on its object the letters of the player's language: Chinese, Japanese and Korean have fonts of their
// own, all others keep the text's.

#include "engine/canvas/Text.h"

namespace UI {

class LocalizedFont final : public Engine::Component {
 public:
  // Switched off, the text has its own font in every language.
  void Enable(bool value);

  void Awake() override;

 private:
  void Refresh();
  void Apply(std::string_view language);

  Engine::Ref<Engine::Text> _tmp;
  const Engine::Font* _defaultFont = nullptr;
  float _defaultSize = 0;
  Engine::Subscription _languageChosen;

  EDITOR(LocalizedFont, Component)
  BINDABLE(LocalizedFont, Component, Enable)
};

}  // namespace UI
