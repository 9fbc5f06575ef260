#pragma once
// Opens while a card is being dragged, and sells what is dropped on it.

#include "hud/skills/SkillView.h"

namespace Hud {

class TrashBin final : public Engine::Component, public InputRouting::IDropTarget<SkillView> {
 public:
  void Open();
  void Close();  // after a moment

  void Awake() override;
  bool Drop(SkillView& dragged) override;

 private:
  Ref<UI::ImageClips> _clips;

  bool _isOpen = false;
  Engine::RoutineHandle _closing;
  EDITOR(TrashBin, Component, _clips)
};

// A part of the bar on which cards may be dropped beside the others.
class DropArea final : public Engine::Component, public InputRouting::IDropTarget<SkillView> {
 public:
  bool Drop(SkillView& dragged) override;

 private:
  bool _isStash = false;
  EDITOR(DropArea, Component, _isStash)
};

}  // namespace Hud
