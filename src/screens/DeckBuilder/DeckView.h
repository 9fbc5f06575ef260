#pragma once
// The deck that is shown, and the tabs of all decks. A deck always has as many places as it can hold cards. They go by
// quality; where one still lacks cards there are places kept for it, and behind all of them the free ones.

#include "engine/canvas/Text.h"
#include "screens/DeckBuilder/DeckCards.h"
#include "ui/kit/LocalizedText.h"

namespace Screens {

class DeckView final : public InputRouting::AContextableComponent, public InputRouting::IComponent<DeckChangedData> {
 public:
  // Where the skill's card lies; -1: nowhere.
  int FindPlace(const Database::Skill& skill) const;
  void Welcome(int place) const;  // the card that has just come there

  void Awake() override;
  bool On(DeckChangedData& data) override;

 private:
  struct Place {
    Ref<DeckSkillCard> card;
    Ref<DeckSlot> slot;  // in place of the card
  };
  void Show(const Place& place, Database::Skill* skill, int quality) const;
  void KeepSelection() const;

  Ref<SceneObject> _placeTemplate;
  std::vector<Place> _places;
  EDITOR(DeckView, AContextableComponent, _placeTemplate)
};

// Stands on the tab of one deck. While the player looks for tags, it counts the cards that have them.
class DeckTab final : public InputRouting::AContextableComponent, public InputRouting::IComponent<KeyUpdatedData> {
 public:
  void Render(const Data::Components::Deck& deck, bool isCurrent);

  void Awake() override;
  bool On(KeyUpdatedData& data) override;

 private:
  using TitledTooltip = Data::Components::Visuals::TitleDescriptionTooltip;

  void ShowCounter() const;
  void Explain(int missing, bool isCurrent) const;

  Ref<Engine::Image> _indicator, _icon;
  Ref<UI::LocalizedText> _name;
  Ref<Engine::Text> _counter;
  Ref<SceneObject> _current;  // marks the one that runs are played with
  const Engine::Sprite *_emptySprite = nullptr, *_incompleteSprite = nullptr, *_completeSprite = nullptr;

  const std::shared_ptr<TitledTooltip> _tooltip = std::make_shared<TitledTooltip>();
  Data::Components::Deck _deck;
  SkillType _currentKey = SkillType::None;
  EDITOR(DeckTab, AContextableComponent, _indicator, _icon, _name, _counter, _current, _emptySprite, _incompleteSprite,
         _completeSprite)
};

}  // namespace Screens
