#include "screens/Rewards/RewardCards.h"

#include "assets/SkillBackgroundSpriteSet.h"

namespace Screens {

using DataAccess::AssetContainers::Utils::SkillBackgroundSpriteSet;

void RewardSkillCard::Render(Database::Skill& skill, bool isLocked, bool isHidden) {
  ShowSkill(&skill, !isHidden);
  ShowTags(!isHidden);
  const SkillBackgroundSpriteSet frames(SkillBackgroundSpriteSet::Kind::DeckBuilderCardHolders, Hud::qualityOf(&skill));
  imgBackground->SetSprite(isHidden ? frames.hidden : isLocked ? frames.disabled : frames.active);
  gradientMapper->Render(isLocked && !isHidden);
  GetTooltip()->active = !isHidden;
}

void OverlaySkillCard::Render(Database::Skill& skill, bool isLocked, bool isHidden) {
  RewardSkillCard::Render(skill, isLocked, isHidden);
  gradientMapper->Render(false);
  GetTooltip()->active = true;
}

Engine::Tween OverlaySkillCard::GetTween(float seconds, Engine::Ease ease) {
  std::vector<Engine::Ref<Engine::Image>> images{imgBackground, imgIcon};
  for (const auto* tag : tTags->GetChildren()) images.emplace_back(tag->GetComponent<Engine::Image>());
  const auto fade = [images](float alpha) {
    for (const auto& image : images)
      if (image) image->colour.a = alpha;
  };
  return Engine::Tween::Value<float>(this, 0, 1, seconds, fade).SetEase(ease).SetUnscaled();
}

}  // namespace Screens
