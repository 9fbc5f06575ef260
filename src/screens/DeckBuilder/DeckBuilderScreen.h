#pragma once
// Where the player builds his five decks between runs: the shown deck lies above, all skills lie below, and a click on
// a card moves it from one to the other. One deck is the current one, whose skills the shop of a run offers. Each
// change is saved at once.

#include "save/Decks.h"
#include "screens/DeckBuilder/CardPanels.h"
#include "screens/DeckBuilder/DeckView.h"
#include "ui/kit/CToggle.h"
#include "ui/screens/UIScreen.h"

namespace Screens {

class DeckBuilderScreen final : public UI::UIScreen, public ICardContainer, public UI::IToggleGroup {
 public:
  void CardClicked(Database::Skill& skill) override;
  void Notify(UI::CToggle& tab, bool dirty) override;

  void NextDeck() { Turn(1); }
  void PreviousDeck() { Turn(-1); }
  void SetAsCurrent();
  void ResetCurrent();  // runs then offer skills of all kinds
  void Rename();        // the next name that no other deck has
  void Clear();
  void CharacterChoice();

 protected:
  void OnAfterActivation() override;

 private:
  using Deck = Data::Components::Deck;

  Data::Components::Profile& GetProfile() const { return _rootWorld->Get<Data::Components::Profile>(); }
  Deck& GetDeck() const { return GetProfile().decks.at(_shown); }
  void Turn(int by);
  void Add(Database::Skill& skill);
  void Remove(const Database::Skill& skill);
  void MakeCurrent(int deck);
  void Save() const;
  void ShowDeck() const;  // after a change of its cards, or of which one it is
  void ShowControls() const;

  Ref<TagFilterRouter> _filter;
  Ref<UI::CToggle> _hideLocked;
  Ref<DeckView> _deck;
  Ref<CardPanels> _skills;
  Ref<SceneObject> _tabs, _wallpapers, _setCurrentButton, _resetCurrentButton;
  Ref<UI::CButton> _renameButton, _clearButton;
  Ref<Engine::Text> _size, _missing;

  size_t _shown = 0;

  EDITOR(DeckBuilderScreen, UIScreen, _filter, _hideLocked, _deck, _skills, _tabs, _wallpapers, _setCurrentButton,
         _resetCurrentButton, _renameButton, _clearButton, _size, _missing)
  BINDABLE(DeckBuilderScreen, UIScreen, NextDeck, PreviousDeck, SetAsCurrent, ResetCurrent, Rename, Clear,
           CharacterChoice)
};

}  // namespace Screens
