#pragma once
// A card of the player's in the shop: it can be explained, dragged to another place, and sold.

#include "data/Tooltips.h"
#include "engine/canvas/Novelty.h"
#include "hud/skills/CardGlow.h"
#include "hud/skills/SkillViewBase.h"
#include "input/routing/DragInfo.h"
#include "ui/kit/TooltipTrigger.h"

namespace Hud {

class Skills;

class SkillView final : public SkillViewBase,
                        public InputRouting::ICursorProvider,
                        public InputRouting::IEnterHandler,
                        public InputRouting::IExitHandler,
                        public InputRouting::IDragHandler,
                        public InputRouting::IRightClickHandler,
                        public InputRouting::IDropTarget<SkillView> {
 public:
  // Marked by the pointer or the keys.
  void SetMarked(bool isMarked);
  void Explain(bool isExplained) { isExplained ? _tooltipTrigger->Focus() : _tooltipTrigger->Unfocus(); }
  void SetLifted(bool isLifted);  // its content is elsewhere
  void SetForSale(bool canBeSold);
  CardGlow& GetGlow() const { return *_glow; }

  Global::UI::CursorType GetCursor() const override { return Global::UI::CursorType::Pointer; }
  bool IsExclusive() const override { return false; }  // the tooltip is
  void OnEnter(InputRouting::InputState&) override { SetMarked(true); }
  void OnExit(InputRouting::InputState&) override { SetMarked(false); }

  bool OnLeftDown(InputRouting::InputState&) override { return true; }
  std::shared_ptr<InputRouting::IDragInfo> GetInfo() override;
  InputRouting::IDragVisualizer* Begin() override;
  void End() override;
  void Interrupt() override { End(); }
  bool Drop(SkillView& dragged) override;

  bool OnRightDown(InputRouting::InputState&) override;
  bool OnRightClick(InputRouting::InputState&) override;

 private:
  void Setup();
  void OnCardChanged(Database::Skill* skill) override;

  Ref<CardGlow> _glow;
  Ref<SceneObject> _content;
  Ref<UI::TooltipTrigger> _tooltipTrigger;

  Ref<Skills> _skills;
  std::shared_ptr<Data::Components::Visuals::PlayerSkillTooltip> _tooltip;
  std::shared_ptr<InputRouting::IDragInfo> _drag;
  Engine::Novelty _novelty;  // of the card
  bool _isForSale = false;   // to the click that has begun
  EDITOR(SkillView, SkillViewBase, _glow, _content, _tooltipTrigger)
};

}  // namespace Hud
