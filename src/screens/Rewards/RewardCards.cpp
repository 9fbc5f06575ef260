#include "screens/Rewards/RewardCards.h"

#include "assets/SkillBackgroundSpriteSet.h"

namespace Screens {

using DataAccess::AssetContainers::Utils::SkillBackgroundSpriteSet;

void RewardSkillCard::Render(Database::Skill* skill, int lockedUntil) {
  ShowSkill(skill);
  const bool isLocked = lockedUntil > 0;
  const SkillBackgroundSpriteSet frames(SkillBackgroundSpriteSet::Kind::DeckBuilderCardHolders, Hud::qualityOf(skill));
  imgBackground->SetSprite(!skill ? frames.hidden : isLocked ? frames.disabled : frames.active);
  button->SetSprites(isLocked && skill ? frames.lockedStates : frames.states);
  gradientMapper->Render(isLocked && skill);

  auto& tooltip = *GetTooltip();
  if (!skill) {
    imgIcon->SetSprite(_secret);
    static_cast<Hud::SkillTooltip&>(tooltip) = {};  // nothing is left of a skill that lay here before
    tooltip.key = "Rewards.Secret";
    tooltip.descriptionKey = "Rewards.Secret.Description";
  }
  tooltip.isLocked = isLocked;
  tooltip.vars.insert_or_assign("points", lockedUntil);
  ShowNew();
}

void OverlaySkillCard::Render(Database::Skill& skill) {
  ShowSkill(&skill);
  ShowFrame();
}

void OverlaySkillCard::Render(const Engine::Sprite* picture) {
  ShowSkill(nullptr);
  imgIcon->SetSprite(picture);
  ShowFrame();
}

void OverlaySkillCard::ShowFrame() const {
  imgBackground->SetSprite(
      SkillBackgroundSpriteSet(SkillBackgroundSpriteSet::Kind::DeckBuilderCardHolders, GetQuality()).active);
}

Engine::Tween OverlaySkillCard::GetTween(float seconds, Engine::Ease ease) {
  std::vector<Engine::Ref<Engine::Image>> images{imgBackground, imgIcon};
  for (const auto* tag : tTags->GetChildren()) images.emplace_back(tag->TryGetComponent<Engine::Image>());
  const auto fade = [images](float alpha) {
    for (const auto& image : images)
      if (image) image->colour.a = alpha;
  };
  return Engine::Tween::Value<float>(this, 0, 1, seconds, fade).SetEase(ease).SetUnscaled();
}

}  // namespace Screens
