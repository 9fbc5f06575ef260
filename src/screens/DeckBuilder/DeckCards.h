#pragma once
// The skill cards of the deck builder: those to choose from, and those in the deck.

#include "data/Persistence.h"
#include "hud/skills/SkillCard.h"
#include "screens/DeckBuilder/TagFilter.h"
#include "ui/kit/StateFollowers.h"

namespace Screens {

using UI::OptionalRef;
using UI::Ref;
using UI::SceneObject;

// Down, to everybody in the deck builder: another deck is shown, or its cards have changed.
struct DeckChangedData {
  const Data::Components::Deck& deck;
};

class ICardContainer {
 public:
  virtual void CardClicked(Database::Skill& skill) = 0;

 protected:
  ~ICardContainer() = default;
};

// Unlocked and not in the deck; in the deck already; or not found yet, and then no click does anything.
ENUM(CardState, Free, InDeck, Locked)

class PanelSkillCard : public Hud::ACollectedCard {
 public:
  void Render(Database::Skill& skill, CardState state);
  CardState GetState() const { return _state; }
  bool HasTags(SkillType tags) const { return GetSkill() && has(GetSkill()->tags().Get(), tags); }

  void Awake() override;

 protected:
  Hud::SkillCardLocation GetLocation() const override { return Hud::SkillCardLocation::Panel; }

 private:
  void ExplainLock() const;
  void MoveParts() const;

  OptionalRef<SceneObject> _inDeckMark, _lockedMark;

  Ref<ICardContainer> _container;
  CardState _state = CardState::Free;
  int _points = 0;  // the player's reward points, of which what is locked tells how many are missing
  EDITOR(PanelSkillCard, ACollectedCard, _inDeckMark, _lockedMark)
};

// Marked while it has the tags that the player looks for.
class DeckSkillCard final : public PanelSkillCard,
                            public InputRouting::IComponent<>,
                            public InputRouting::IComponent<KeyUpdatedData> {
 public:
  void Render(Database::Skill& skill);

  void Awake() override;
  bool On(KeyUpdatedData& data) override;

 protected:
  Hud::SkillCardLocation GetLocation() const override { return Hud::SkillCardLocation::Deck; }

 private:
  void ShowFilter() const;

  Ref<SceneObject> filteredImage;
  SkillType _currentKey = SkillType::None;
  EDITOR(DeckSkillCard, PanelSkillCard, filteredImage)
};

// A place in the deck without a card: for any skill, or for one of a quality that the deck still lacks.
class DeckSlot final : public Engine::Component {
 public:
  void Render(int quality);  // 0: any

 private:
  Ref<Engine::Image> imgBackground, imgIcon;
  Ref<UI::CButton> button;
  Ref<UI::LocalizedTooltip> _tooltip;
  std::vector<const Engine::Sprite*> _backgrounds, _icons, _selectedBackgrounds;  // by quality
  EDITOR(DeckSlot, Component, imgBackground, imgIcon, button, _tooltip, _backgrounds, _icons, _selectedBackgrounds)
};

}  // namespace Screens
