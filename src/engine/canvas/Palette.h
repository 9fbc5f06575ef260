#pragma once
// The interface's colours by name, so that each is changed in one place. content/Settings/Palette.json holds them by
// themes:
//
//   { "Default": { "text_active": "#cbd5e3", "text_hover": "#fffdf2" } }
//
// A `PaletteColour` beside a text or image gives it one of them:
//
//   "Text": { "text": "Are you sure?" }, "PaletteColour": { "entry": "text_active" }

#include <string>
#include <string_view>

#include <glm/vec4.hpp>

#include "engine/Event.h"
#include "engine/scene/Component.h"

namespace Engine {

namespace Palette {

// In the theme there is now. Unknown names are an error.
glm::vec4 colour(std::string_view entry);
void setTheme(std::string_view theme);  // "Default" until then
extern Event<> ThemeChanged;

}  // namespace Palette

// The name of a colour, as a field that content sets.
struct PaletteEntry {
  std::string name;
};
void readContent(const ContentValue& value, PaletteEntry& to);

// Keeps a colour in line with the palette: that of the graphic on its object. Derived classes colour other things.
class PaletteColour : public Component {
 public:
  void SetEntry(std::string_view name);  // empty: the colour stays as it is

  void OnEnable() override;
  void OnDisable() override { _themeChanged.Dispose(); }

 protected:
  virtual void Show(const glm::vec4& colour);

 private:
  void Refresh();

  PaletteEntry entry;
  Subscription _themeChanged;

  EDITOR(PaletteColour, Component, entry)
  BINDABLE(PaletteColour, Component, SetEntry)
};

}  // namespace Engine
