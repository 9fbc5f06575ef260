#pragma once
// Shows a translated text, and shows it anew when the player chooses another language.
//
//   { "name": "label", "Text": { "font": "Fonts/Plain" }, "LocalizedText": { "_key": "Menu.Continue" } }

#include "core/TextValue.h"
#include "engine/canvas/Text.h"

namespace UI {

class LocalizedText final : public Engine::Component {
 public:
  void Set(std::string_view key);
  // Variables of the text. They show with the next `Set` or `Render`.
  void SetVar(std::string_view name, const Core::TextValue& value);
  void SetVars(std::shared_ptr<Core::TextVariables> vars);  // shared with the caller
  void Render();

  void Start() override;
  void OnEnable() override;

 private:
  std::string _key;
  Engine::OptionalRef<Engine::Text> _tmp;  // else the one on its object

  std::shared_ptr<Core::TextVariables> _vars;
  bool _dirty = false;

  EDITOR(LocalizedText, Component, _key, _tmp)
  BINDABLE(LocalizedText, Component, Set, Render)
};

}  // namespace UI
