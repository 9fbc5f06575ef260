#pragma once
// Darkens the screen but for a hole that glides to whatever a step is about. The dark keeps clicks from what lies below
// and takes them as the wish to go on. Its first four children are the sides of the hole, the fifth lies over it.

#include "engine/loop/Tween.h"
#include "tutorial/Decorations.h"
#include "ui/kit/PointerHelpers.h"

namespace Tutorials {

class Shade final : public UI::RaycastBlocker, public InputRouting::ISteeringGround {
 public:
  void FadeTo(float alpha, float seconds);
  void Follow(const TutorialShadow* shadow);  // none: stays as it is
  const Engine::SceneObject* FindLit() const { return _shadow ? _shadow->FindTarget() : nullptr; }
  void SetOpen(bool isOpen) { _isOpen = isOpen; }  // clicks go through the hole

  void LateUpdate() override;

  Global::UI::CursorType GetCursor() const override { return Global::UI::CursorType::Pointer; }
  bool OnLeftClick(InputRouting::InputState&) override;
  bool LetsSteer() const override;  // when the tutorial asks to walk

 private:
  void Place(size_t part, glm::vec2 low, glm::vec2 high) const;

  Ref<const TutorialShadow> _shadow;
  std::optional<Area> _hole;  // as it is shown
  bool _isOpen = false;
  Engine::Tween _fading;
  EDITOR(Shade, RaycastBlocker)
};

}  // namespace Tutorials
