#pragma once
// Covers the start of the program: two logos, then something that moves for as long as it takes, and at least once
// through. Any press skips what is still to come.

#include "engine/canvas/Image.h"
#include "engine/loop/Task.h"
#include "engine/loop/Tween.h"
#include "engine/scene/Keyframes.h"

namespace Screens {

class LoadScreen final : public Engine::Component {
 public:
  bool LogosPassed() const { return _anim->IsEnabled(); }
  bool HasFinishedShow() const { return _finishedMandatoryPart; }
  // Waits for the end of the show, and takes the screen away.
  Engine::Task<> Finish();
  void Skip();

  void Start() override;
  void Update() override;

 private:
  void Show(const Engine::Sprite* logo);
  void Fade(float to, float seconds);

  const Engine::Sprite *_firstLogo = nullptr, *_secondLogo = nullptr;
  Engine::Ref<Engine::Image> _img;  // of the logos
  Engine::Ref<Engine::KeyframeController> _anim;
  float _clip = 1;  // seconds that the animation takes

  Engine::Tween _seq;
  bool _finishedMandatoryPart = false;

  EDITOR(LoadScreen, Component, _firstLogo, _secondLogo, _img, _anim, _clip)
};

}  // namespace Screens
