#pragma once
// Whoever explains things: a face, with a shadow where it has one. It talks whenever a step begins that has a place for
// it, and leaves when one has none. Left alone for long, it pulls a face that nobody should see.

#include "engine/loop/Routine.h"
#include "ui/ImageClips.h"

namespace Tutorials {

using Engine::Ref;

class Speaker final : public Engine::Component {
 public:
  void TalkAt(const Engine::SceneObject* place);  // comes, or glides there and stays with it; none: leaves

  void Awake() override;
  void LateUpdate() override;

 private:
  void FadeIn();
  void Talk();
  void FadeOut();
  void OnClip(const std::string& event);
  void ScheduleScare();

  Ref<UI::ImageClips> _face, _shadow;
  glm::vec2 _scareAfter{20, 40};  // seconds of silence, at least and at most; 0: it never does

  Ref<const Engine::SceneObject> _place;
  bool _hasArrived = false;
  Engine::RoutineHandle _scare;
  EDITOR(Speaker, Component, _face, _shadow, _scareAfter)
};

}  // namespace Tutorials
