#include "engine/canvas/Palette.h"

#include "engine/canvas/Graphic.h"
#include "engine/scene/Record.h"

namespace Engine {
namespace {

using Colours = std::map<std::string, glm::vec4, std::less<>>;
using Themes = std::map<std::string, Colours, std::less<>>;

std::string currentTheme = "Default";

const Colours& coloursOf(std::string_view theme) {
  const Themes& themes = Assets::load<Record<Themes>>("Settings/Palette")->value;
  const auto found = themes.find(theme);
  if (found == themes.end()) throw KeyNotFoundError(fmt::format("the palette has no theme \"{}\"", theme));
  return found->second;
}

}  // namespace

Event<> Palette::ThemeChanged;

glm::vec4 Palette::colour(std::string_view entry) {
  const Colours& colours = coloursOf(currentTheme);
  const auto found = colours.find(entry);
  if (found == colours.end()) throw KeyNotFoundError(fmt::format("the palette has no colour \"{}\"", entry));
  return found->second;
}

void Palette::setTheme(std::string_view theme) {
  coloursOf(theme);
  if (std::exchange(currentTheme, theme) != theme) ThemeChanged();
}

void readContent(const ContentValue& value, PaletteEntry& to) {
  to.name = value.AsText();
  try {
    Palette::colour(to.name);
  } catch (const KeyNotFoundError& error) {
    value.Fail(error.what());
  }
}

void PaletteColour::SetEntry(std::string_view name) {
  entry.name = name;
  if (IsActiveAndEnabled()) Refresh();
}

void PaletteColour::OnEnable() {
  _themeChanged = Palette::ThemeChanged.Subscribe([this] { Refresh(); });
  Refresh();
}

void PaletteColour::Refresh() {
  if (!entry.name.empty()) Show(Palette::colour(entry.name));
}

void PaletteColour::Show(const glm::vec4& colour) {
  if (auto* graphic = TryGetComponent<Graphic>()) graphic->colour = colour;
}

}  // namespace Engine
