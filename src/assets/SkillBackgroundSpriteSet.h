#pragma once
// The frames behind skill cards: one set of sprites for each kind of holder and each quality of skill.

#include "engine/canvas/Selectable.h"

namespace DataAccess::AssetContainers::Utils {

class SkillBackgroundSpriteSet {
 public:
  enum class Kind { CardHolders, DisabledCardHolders, DeckBuilderCardHolders };

  // `quality` goes from 1 to 5. A sprite is none where the picture lacks it.
  SkillBackgroundSpriteSet(Kind kind, int quality);
  // The mark of a card that becomes available at level 2, 4, 6 or 8.
  static const Engine::Sprite* GetLockedSprite(Kind kind, int level);

  const Engine::Sprite *active, *disabled, *locked, *hidden;
  Engine::ControlSprites states;
  Engine::ControlSprites disabledStates;  // of a card that is in the deck already
  Engine::ControlSprites lockedStates;
};

}  // namespace DataAccess::AssetContainers::Utils
