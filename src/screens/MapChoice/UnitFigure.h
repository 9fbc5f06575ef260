#pragma once
// A unit, standing on a screen and breathing. It stands where its object is, as tall as in a run times
// the object's scale.

#include "data/Visuals.h"
#include "database/Tables.h"
#include "engine/canvas/Image.h"

namespace Screens {

class UnitFigure final : public Engine::Component {
 public:
  void Show(const Database::Unit& unit);
  void Update() override;

 private:
  const Data::SimpleAnimation* _idle = nullptr;
  EDITOR(UnitFigure, Component)
};

}  // namespace Screens
