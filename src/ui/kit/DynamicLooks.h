#pragma once
// An image that turns grey, or whatever its gradient map makes of it.

#include "engine/canvas/Image.h"

namespace UI {

using Engine::OptionalRef;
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

  OptionalRef<Engine::Image> img;  // else the one on its object
  const Engine::Texture* material = nullptr;
  std::vector<Ref<GradientMapper>> dependencies;
  bool _detached = false;

  EDITOR(GradientMapper, Component, img, material, interpolationPercent, dependencies)
  BINDABLE(GradientMapper, Component, Setup, Render, Detach)
};

}  // namespace UI
