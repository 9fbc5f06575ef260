#pragma once
// A unit of some class, standing on a screen and breathing. It stands where its object is, as tall as in a run times
// the object's scale.

#include "core/Global.h"
#include "data/Visuals.h"
#include "engine/canvas/Image.h"

namespace Screens {

class UnitFigure final : public Engine::Component {
 public:
  void Show(Global::UnitClass unitClass);
  void Update() override;

 private:
  const Data::SimpleAnimation* _idle = nullptr;
  EDITOR(UnitFigure, Component)
};

}  // namespace Screens
