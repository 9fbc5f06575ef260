#pragma once
// Skills that runs earn: on the way to them, where some are still a secret, and at the moment of their unlocking.

#include "engine/loop/Tween.h"
#include "hud/skills/SkillCard.h"

namespace Screens {

class RewardSkillCard : public Hud::BaseSkillCard {
 public:
  // Hidden, nobody sees what it is.
  virtual void Render(Database::Skill& skill, bool isLocked, bool isHidden);

 protected:
  Hud::SkillCardLocation GetLocation() const override { return Hud::SkillCardLocation::Reward; }
  EDITOR(RewardSkillCard, BaseSkillCard)
};

class OverlaySkillCard final : public RewardSkillCard {
 public:
  void Render(Database::Skill& skill, bool isLocked, bool isHidden) override;
  int GetQuality() const { return Hud::qualityOf(GetSkill()); }
  // Lets it appear.
  Engine::Tween GetTween(float seconds, Engine::Ease ease);

 protected:
  Hud::SkillCardLocation GetLocation() const override { return Hud::SkillCardLocation::Overlay; }
  EDITOR(OverlaySkillCard, RewardSkillCard)
};

}  // namespace Screens
