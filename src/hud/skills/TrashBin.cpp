#include "hud/skills/TrashBin.h"

#include "hud/skills/Skills.h"

namespace Hud {

void TrashBin::Awake() { _clips->GetComponent<Engine::Image>()->raycastTarget = false; }

void TrashBin::Open() {
  _closing.Stop();
  if (std::exchange(_isOpen, true)) return;
  _clips->GetComponent<Engine::Image>()->raycastTarget = true;
  _clips->Play("in", "loop");
}

void TrashBin::Close() {
  constexpr float SECONDS = 3;
  _closing = Engine::Routine::CallAfter(
      this, SECONDS,
      [this] {
        _isOpen = false;
        _clips->GetComponent<Engine::Image>()->raycastTarget = false;
        _clips->Play("out");
      },
      Engine::Segment::RealTime);
}

bool TrashBin::Drop(SkillView& dragged) {
  if (GetObject().GetComponentInParent<Skills>()->Sell(dragged.GetCard())) _clips->Play("destruction", "loop");
  return true;
}

bool DropArea::Drop(SkillView& dragged) {
  GetObject().GetComponentInParent<Skills>()->Place(dragged.GetCard(), _isStash);
  return true;
}

}  // namespace Hud
