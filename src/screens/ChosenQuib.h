#pragma once
// The creature of the run, or if there is none, the one that was chosen last: one of its clips, played by the
// ImageClips of the same object.

#include "engine/scene/Component.h"

namespace Screens {

class ChosenQuib final : public Engine::Component {
 public:
  void Update() override;

 private:
  std::string _clip;
  std::string _shown;  // its row of PlayerParameters
  EDITOR(ChosenQuib, Component, _clip)
};

}  // namespace Screens
