#pragma once
// Skills that runs earn: on the way to them, where some are still a secret, and at the moment of their unlocking.

#include "engine/loop/Tween.h"
#include "hud/skills/SkillCard.h"

namespace Screens {

using Engine::Ref;
using Engine::SceneObject;

class RewardSkillCard final : public Hud::ACollectedCard {
 public:
  // Locked until the player has so many points, if any. Without a skill nobody knows yet which it will be.
  void Render(Database::Skill* skill, int lockedUntil);

 protected:
  Hud::SkillCardLocation GetLocation() const override { return Hud::SkillCardLocation::Reward; }

 private:
  const Engine::Sprite* _secret = nullptr;  // stands for a skill that nobody knows yet
  EDITOR(RewardSkillCard, ACollectedCard, _secret)
};

class OverlaySkillCard final : public Hud::BaseSkillCard {
 public:
  void Render(Database::Skill& skill);
  void Render(const Engine::Sprite* picture);  // of something else, in the best frame
  int GetQuality() const { return GetSkill() ? Hud::qualityOf(GetSkill()) : 5; }
  // Lets it appear.
  Engine::Tween GetTween(float seconds, Engine::Ease ease);

 protected:
  Hud::SkillCardLocation GetLocation() const override { return Hud::SkillCardLocation::Overlay; }

 private:
  void ShowFrame() const;

  EDITOR(OverlaySkillCard, BaseSkillCard)
};

}  // namespace Screens
