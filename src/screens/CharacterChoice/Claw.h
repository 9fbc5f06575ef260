#pragma once
// Reaches down, takes a skill's icon away and puts the next one there.

#include "ui/ImageClips.h"

namespace Screens {

class Claw final : public Engine::Component {
 public:
  void Activate() { _first = true; }  // the next icon is there at once
  void PlayAnimation(const Engine::Sprite* sprite);

  void Start() override;

 private:
  enum class ClawState { Idle, In, Run, Out };

  void Process(std::string_view event);
  void Run();
  void PlaceIcon(float y) const;

  Engine::Ref<UI::ImageClips> _claw;
  Engine::Ref<Engine::Image> _icon;

  const Engine::Sprite* _newIcon = nullptr;
  ClawState _state = ClawState::Idle;
  bool _iconChanged = false, _first = true;

  EDITOR(Claw, Component, _claw, _icon)
};

}  // namespace Screens
