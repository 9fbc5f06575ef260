#pragma once
// Skills that runs earn: on the way to them, where some are still a secret, and at the moment of their unlocking.

#include "engine/loop/Tween.h"
#include "hud/skills/SkillCard.h"

namespace Screens {

using Engine::Ref;
using Engine::SceneObject;

class RewardSkillCard final : public Hud::BaseSkillCard {
 public:
  // Locked until the player has so many points, if any. Without a skill nobody knows yet which it will be.
  void Render(Database::Skill* skill, int lockedUntil);

  void Awake() override;

 protected:
  Hud::SkillCardLocation GetLocation() const override { return Hud::SkillCardLocation::Reward; }

 private:
  void ShowNew(bool isLocked) const;

  Ref<UI::CButton> button;                  // for who wants to read what it says
  const Engine::Sprite* _secret = nullptr;  // stands for a skill that nobody knows yet
  EDITOR(RewardSkillCard, BaseSkillCard, button, _secret)
};

class OverlaySkillCard final : public Hud::BaseSkillCard {
 public:
  void Render(Database::Skill& skill);
  // Lets it appear.
  Engine::Tween GetTween(float seconds, Engine::Ease ease);

 protected:
  Hud::SkillCardLocation GetLocation() const override { return Hud::SkillCardLocation::Overlay; }
  EDITOR(OverlaySkillCard, BaseSkillCard)
};

}  // namespace Screens
