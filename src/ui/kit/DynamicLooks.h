#pragma once
// Looks that follow a value: an image that turns grey, a colour or a sprite that is picked by a number.

#include "engine/canvas/Image.h"
#include "engine/canvas/Palette.h"
#include "engine/draw/SpriteRenderer.h"

namespace UI {

using Engine::Ref;

// Lays a gradient map over an image, and over those that depend on it.
class GradientMapper final : public Engine::Component {
 public:
  float interpolationPercent = 1;  // from 0 to 1: how much of it shows

  void Setup();
  void Render(bool value);
  // From now on it is as strong as its own percent says, whoever it depends on.
  void Detach() { _detached = true; }

 private:
  void Lay(const Engine::Texture* map);
  void Show(float amount);

  Ref<Engine::Image> img;  // else the one on its object
  const Engine::Texture* material = nullptr;
  std::vector<Ref<GradientMapper>> dependencies;
  bool _detached = false;

  EDITOR(GradientMapper, Component, img, material, interpolationPercent, dependencies)
  BINDABLE(GradientMapper, Component, Setup, Render, Detach)
};

// Keys that the dictionaries lack change nothing.
class DynamicColorEntry_Int final : public Engine::Component {
 public:
  void Render(int value);

 private:
  Ref<Engine::Graphic> graphic;
  std::map<int, Engine::PaletteEntry> _dict;
  EDITOR(DynamicColorEntry_Int, Component, graphic, _dict)
  BINDABLE(DynamicColorEntry_Int, Component, Render)
};

class DynamicSprite_Int final : public Engine::Component {
 public:
  void Render(int value);

 private:
  Ref<Engine::Image> img;
  Ref<Engine::SpriteRenderer> sr;
  std::map<int, const Engine::Sprite*> _dict;
  EDITOR(DynamicSprite_Int, Component, img, sr, _dict)
  BINDABLE(DynamicSprite_Int, Component, Render)
};

}  // namespace UI
