#pragma once
// A level on the wire of lamps: lit when it is won, flickering when it is to be played, dark as long as it is locked.

#include "ui/ImageClips.h"
#include "ui/kit/CToggle.h"
#include "ui/kit/TooltipTrigger.h"

namespace Screens {

class Lamp final : public Engine::Component {
 public:
  void Setup(const std::string& level);  // as its tooltip names it
  void SetCompleted() { Show(_completed); }
  void SetNext() { Show(_next); }
  void SetLocked() { Show(_locked); }

 private:
  struct Look {
    const Engine::Sprite* sprite = nullptr;
    Engine::ControlSprites states;
    std::string halo;  // a clip; none: it doesn't shine
  };
  void Show(const Look& look);

  UI::Ref<UI::CToggle> _btn;
  UI::Ref<Engine::Image> _img;
  UI::Ref<UI::ImageClips> _circle;
  UI::Ref<UI::LocalizedTooltip> _tooltip;
  Look _completed, _next, _locked;

  EDITOR(Lamp, Component, _btn, _img, _circle, _tooltip, _completed, _next, _locked)
};

}  // namespace Screens
